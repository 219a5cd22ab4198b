import { useAccount } from '@/core/gate/account-state'
import {
  LIVE_DEFAULTS,
  type Settings,
  setSettingsWriter,
  useSettings,
} from '@/core/settings/settings'
import { useFrozenStore } from '@/core/state/frozen'
import { prepareUiLang } from '@/core/ui-lang/ui-lang'
import { presetWelcomeLangs } from '@/screens/onboarding/welcome-langs'

let choices: Partial<Settings> | null = null

/** Readies the welcome, which needn't wait for what keeps the data of a user. */
export async function welcomeNewUser(): Promise<void> {
  useFrozenStore.getState().setScene(false)
  useSettings.setState({ s: { ...LIVE_DEFAULTS, level: null } })
  useAccount.getState().setStatus('neverSignedIn')
  presetWelcomeLangs()
  setSettingsWriter((_, patch) => {
    choices = { ...choices, ...patch }
  })
  await prepareUiLang(LIVE_DEFAULTS.uiLang)
}

/** What a new user chose before it could be kept. */
export const firstChoices = () => choices
