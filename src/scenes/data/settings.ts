import { EMAIL } from '@/core/state/demo-ids'

// Sample figures about the app, the account and the phone. They never stand in for the user's own:
// outside the scenes, a figure that can't be read is shown as unknown.

export type AboutFigures = { version: string; rulesVersion: string; rulesTip: string }

export const ABOUT: AboutFigures = {
  version: '1.0 (12)',
  rulesVersion: '10-22 版',
  rulesTip: '定期从服务器更新，只下载不上传。',
}

export type AccountFigures = { email: string; sync: 'synced' | 'syncing' | 'failed' }

export const ACCOUNT: AccountFigures = { email: EMAIL, sync: 'synced' }

export type StorageFigures = {
  parts: { kind: 'audio' | 'engine' | 'transcripts'; bytes: number }[]
}

export const STORAGE: StorageFigures = {
  parts: [
    { kind: 'audio', bytes: 1_400_000_000 },
    { kind: 'engine', bytes: 860_000_000 },
    { kind: 'transcripts', bytes: 40_000_000 },
  ],
}
