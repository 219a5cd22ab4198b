import { useNavigation } from 'expo-router'
import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { syncBeforeRest } from '@/account/account'
import { useScene } from '@/core/state/frozen'
import { useNotice } from '@/core/state/notice'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { returnTo } from '@/nav/navigate-ops'
import { SwitchTaker, useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { Tap } from '@/nav/tap'
import { Button } from '@/ui/kit/buttons'
import { HelpButton } from '@/ui/kit/help-button'
import { Grow } from '@/ui/kit/list-rows'
import { ConfirmSheet } from '@/ui/kit/overlays/bottom-sheet'
import { ModalWindow } from '@/ui/kit/overlays/modal-window'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { Switch } from '@/ui/kit/switch'
import { IconButton, TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { initialOf, signOut, useAccountView, WIPE_LABEL, WIPE_NOTE } from './account-view'
import { DeleteSheet } from './DeleteSheet'
import { DevicesSection } from './DevicesSection'
import { ManageRows } from './ManageRows'
import { PasswordSheet } from './PasswordSheet'
import { StateLine } from './StateLine'
import { SyncLine, SyncRows } from './SyncRows'

/** Only developers see the designed rows. */
const { DemoRows }: Partial<typeof import('./demo/DemoRows')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoRows') : {}

type Sheet = 'signout' | 'password' | 'delete'

/** For the settings page of who isn't signed in. */
const leave = () => returnTo('H11a')

export function AccountScreen() {
  const { overlay } = usePageParams<{ overlay?: string }>()
  const requested = useRequestedCode('account')
  const [sheet, setSheet] = useState<Sheet | null>(() => {
    if (requested === 'H14') return 'signout'
    return overlay === 'signout' || overlay === 'password' ? overlay : null
  })
  const [savedPasswords, setSavedPasswords] = useState(0)
  const navigation = useNavigation<{ setParams(params: object): void }>()
  const { email } = useAccountView()
  const code = sheet === 'signout' ? 'H14' : 'H12'
  function close(): void {
    setSheet(null)
    // A reload must not ask again.
    if (overlay) navigation.setParams({ overlay: undefined })
  }
  return (
    <CodeGate code={code} requested={requested}>
      <SwitchTaker
        route="account"
        code={code}
        onSwitch={next => setSheet(next === 'H14' ? 'signout' : null)}
      />
      <Screen
        code={code}
        bottomInset={layout.barRoom}
        keyboardTaps="handled"
        chrome={<BottomFade height={layout.barRoom} />}
      >
        <TopBar
          divider
          left={<IconButton icon="back" tap={{ k: 'back' }} />}
          title={{ text: '账号', variant: 'compact' }}
        />
        <Owner />
        {useScene() && DemoRows ? (
          <DemoRows />
        ) : (
          <>
            <SyncRows />
            <ManageRows onPassword={() => setSheet('password')} />
            {/* A new password signs the others out. */}
            <DevicesSection key={savedPasswords} />
          </>
        )}
        <View style={styles.signOut}>
          <Button full variant="outline" height={48} label="退出登录…" tap={{ k: 'signOut' }} />
        </View>
        {!useScene() && <DeleteLink onPress={() => setSheet('delete')} />}
      </Screen>
      {sheet === 'signout' && <SignOutSheet onClose={close} />}
      {sheet === 'password' && (
        <PasswordSheet
          onClose={close}
          onSaved={() => {
            close()
            setSavedPasswords(savedPasswords + 1)
          }}
        />
      )}
      {sheet === 'delete' && (
        <DeleteSheet
          email={email}
          onClose={close}
          onDeleted={message => {
            close()
            useNotice.getState().show(message)
            leave()
          }}
        />
      )}
    </CodeGate>
  )
}

function Owner() {
  const { c } = useTheme()
  const isScene = useScene()
  const { email, about, synced } = useAccountView()
  return (
    <View style={styles.owner}>
      <View style={[styles.picture, { backgroundColor: c.track }]}>
        <TaText raw style={{ family: 'cn', size: 20, weight: 600, color: 'text' }}>
          {initialOf(email)}
        </TaText>
      </View>
      <Grow gap={4}>
        <TaText raw wrap="ellipsis" style={{ family: 'cn', size: 16, weight: 600, color: 'text' }}>
          {email}
        </TaText>
        {isScene ? (
          <StateLine text={about} isGood={synced}>
            <HelpButton size={18} tap={{ k: 'sync.help' }} />
          </StateLine>
        ) : (
          <>
            {about !== '' && (
              <TaText style={{ family: 'cn', size: 12, weight: 400, color: 'text2' }}>
                {about}
              </TaText>
            )}
            <SyncLine />
          </>
        )}
      </Grow>
    </View>
  )
}

const DeleteLink = ({ onPress }: { onPress: () => void }) => (
  <Tap onPress={onPress} box={{ h: layout.hit }} style={styles.delete}>
    <TaText style={{ family: 'cn', size: 13, weight: 400, color: 'text3' }}>删除账号…</TaText>
  </Tap>
)

function SignOutSheet({ onClose }: { onClose: () => void }) {
  const isScene = useScene()
  const { signOutLines } = useAccountView()
  const [wipe, setWipe] = useState(false)
  // What was done last is to reach the other devices. Nobody can send it once the user is gone.
  useEffect(syncBeforeRest, [])
  function confirm(): void {
    // The page can stay open below the one that follows.
    onClose()
    signOut(wipe)
    leave()
  }
  return (
    <ModalWindow onClose={onClose}>
      <ConfirmSheet
        title="退出登录？"
        lines={signOutLines}
        extra={!isScene && <WipeChoice isOn={wipe} onFlip={() => setWipe(!wipe)} />}
        scrimTap={{ k: 'scrim' }}
        cancel={{ tap: { k: 'cancel' } }}
        confirm={{ label: '退出登录', tap: { k: 'confirm', onPress: confirm } }}
      />
    </ModalWindow>
  )
}

const WipeChoice = ({ isOn, onFlip }: { isOn: boolean; onFlip: () => void }) => (
  <View style={styles.wipe}>
    <View style={styles.wipeRow}>
      <Grow>
        <TaText style={{ ...typo.body, color: 'text' }}>{WIPE_LABEL}</TaText>
      </Grow>
      <Switch on={isOn} tap={{ label: WIPE_LABEL, onPress: onFlip }} />
    </View>
    {isOn && <TaText style={{ ...typo.aside, color: 'text2' }}>{WIPE_NOTE}</TaText>}
  </View>
)

const styles = StyleSheet.create({
  owner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    marginTop: 24,
    marginHorizontal: 16,
  },
  picture: {
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
  },
  signOut: { marginTop: 24, marginHorizontal: 16 },
  delete: { marginTop: 16, alignItems: 'center', justifyContent: 'center' },
  wipe: { marginTop: 16, gap: 8 },
  wipeRow: { flexDirection: 'row', alignItems: 'center', gap: 12 },
})
