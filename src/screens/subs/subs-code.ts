import type { AccountStatus } from '@/core/gate/account-state'

/** Signed out, the list stays as it was. */
export type SubsCode = 'H49' | 'H57'

export const subsCode = ({ status }: Pick<AccountStatus, 'status'>): SubsCode =>
  status === 'signedOut' ? 'H57' : 'H49'
