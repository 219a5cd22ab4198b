import { useRoute } from 'expo-router'

/**
 * What the page was opened with. The router's own hook decodes it a second time: an id that holds
 * the address of a feed, with its "%E9%95%B7", would no longer name anything.
 */
export function usePageParams<Params extends object = Record<string, string>>(): Partial<Params> {
  return (useRoute().params ?? {}) as Partial<Params>
}
