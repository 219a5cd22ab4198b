import { METHOD_LABEL } from '@/account/labels'
import { signOutAccount } from '@/account/manage'
import { useAccount } from '@/core/gate/account-state'
import { sceneNow } from '@/core/state/frozen'
import { useDesigned } from '@/scenes/demo'

export const WIPE_LABEL = '同时清掉这台手机上我的记录'
export const WIPE_NOTE = '只在这台手机上的句子原文、摘录、书、本地文件会一起删掉，删了找不回来。'

const DEMO_SYNC = { synced: '已同步', syncing: '同步中', failed: '同步没成功' }

const SIGN_OUT_LINES = {
  live: ['退出后这台手机上不再显示你的数据，重新登录就回来。'],
  scene: ['订阅不再刷新，收藏的单词不再同步。', '收藏的句子还在这台手机上。'],
}

/** What stands in the user's round picture. */
export const initialOf = (email: string): string => [...email][0]?.toUpperCase() ?? '?'

/** Who is signed in. Of the demo's account it also says whether it is in step. */
export function useAccountView() {
  const designed = useDesigned(world => world.account)
  const { email, method } = useAccount()
  return designed
    ? {
        email: designed.email,
        about: DEMO_SYNC[designed.sync],
        synced: designed.sync === 'synced',
        signOutLines: SIGN_OUT_LINES.scene,
      }
    : {
        email: email ?? '',
        about: method ? METHOD_LABEL[method] : '',
        synced: false,
        signOutLines: SIGN_OUT_LINES.live,
      }
}

/** Every screen sees it at once; the account service is told in the background. */
export function signOut(wipe = false): void {
  useAccount.getState().setStatus('signedOut')
  if (!sceneNow()) void signOutAccount(wipe)
}
