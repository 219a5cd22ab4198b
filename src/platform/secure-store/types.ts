// Small secrets (session, provider keys), readable only on this device. Keys consist of letters,
// digits, ".", "-" and "_".
export type SecureStore = {
  get(key: string): Promise<string | null>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}
