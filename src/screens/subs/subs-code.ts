import type { AccountStatus } from '@/core/gate/account-state'

/** H57: the user is signed out, and the list is no longer updated. */
export type SubsCode = 'H49' | 'H57'

export const subsCode = ({ status }: Pick<AccountStatus, 'status'>): SubsCode =>
  status === 'signedOut' ? 'H57' : 'H49'
