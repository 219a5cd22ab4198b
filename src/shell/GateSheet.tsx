import { StyleSheet, View } from 'react-native'
import { CN_EMAIL_HINT } from '@/account/labels'
import { completeLogin, useLiveAuth, useViaMirror } from '@/account/use-account-service'
import { useAccessGate, useGate } from '@/core/gate/gate'
import { useScene } from '@/core/state/frozen'
import { useNotice } from '@/core/state/notice'
import { type ArtSpec, artOf } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { AuditScope, useAuditOn } from '@/design/audit/measure'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { layout } from '@/design/tokens'
import { OverlayPageCode } from '@/nav/page-code'
import { useScreen } from '@/nav/screen-store'
import { Tap } from '@/nav/tap'
import { useDemo } from '@/scenes/demo'
import { ProviderChips } from '@/screens/login/ProviderChips'
import { Button } from '@/ui/kit/buttons'
import { HelpButton } from '@/ui/kit/help-button'
import { Grow } from '@/ui/kit/list-rows'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { DemoBadge } from '@/ui/kit/screen'
import { Shrink } from '@/ui/kit/shrink'
import { IconButton } from '@/ui/kit/top-bar'
import { gateTexts } from './gate-texts'

function useGateView() {
  const request = useGate(({ pending }) => pending)
  const access = useAccessGate()
  const key = request?.kind === 'subscribe' ? request.sourceKey : null
  const wanted = useDemo(({ catalog }) =>
    catalog.find(show => key !== null && (show.key === key || show.sourceKey === key)),
  )
  return {
    ...gateTexts(access?.kind ?? null, request),
    /** What the user was about to subscribe to. */
    show: wanted ? { title: wanted.title, art: artOf(wanted.art, 22) } : null,
    demo: useScene(),
  }
}

/** Rises over the page when something needs an account. */
export function GateCard() {
  const code = useScreen(({ overlay }) => (overlay === 'H56b' ? 'H56b' : 'H56'))
  return (
    <OverlayPageCode value={code}>
      <AuditScope on={useAuditOn()} value={OVERLAY}>
        <GateSheet code={code} />
      </AuditScope>
    </OverlayPageCode>
  )
}

const OVERLAY = { layer: 'overlay' } as const

/** From the sheet's upper edge to the bottom of the screen. */
const HEIGHT = { H56: 458, H56b: 426 }

function GateSheet({ code }: { code: keyof typeof HEIGHT }) {
  const { title, line, help, show, demo } = useGateView()
  const isViaMirror = useViaMirror(useLiveAuth())
  const source = code === 'H56' ? show : null
  return (
    <BottomSheet
      screen={code}
      accessibilityLabel={title}
      scrimTap={{ k: 'scrim' }}
      contentStyle={{ minHeight: HEIGHT[code] }}
    >
      <View style={styles.header}>
        <Shrink>
          <View style={styles.title}>
            <Shrink>
              <TaText style={TITLE}>{title}</TaText>
            </Shrink>
            {demo && <DemoBadge />}
          </View>
        </Shrink>
        <IconButton icon="close" size={18} color="text2" tap={{ k: 'close' }} />
      </View>
      {source && <Source {...source} />}
      <View style={[styles.reason, { marginTop: source ? 16 : 12 }]}>
        <View style={styles.cloud}>
          <Icon name="cloud" size={17} color="text2" />
        </View>
        <Grow>
          <TaText style={LINE}>{line}</TaText>
        </Grow>
        {help && <HelpButton placement="end" tap={{ k: 'why' }} />}
      </View>
      <View style={styles.email}>
        <Button
          full
          variant="primary"
          height={52}
          weight={700}
          icon="mail"
          iconSize={19}
          label="用邮箱验证码登录"
          tap={{ k: 'email' }}
        />
      </View>
      <View style={styles.providers}>
        <ProviderChips
          lead={isViaMirror ? CN_EMAIL_HINT : '也可以用'}
          onSignedIn={completeLogin}
          onFail={message => message && useNotice.getState().show(message)}
        />
      </View>
      <Tap k="skip" box={{ h: layout.hit }} style={styles.skip}>
        <TaText wrap="nowrap" style={SKIP}>
          先不登录
        </TaText>
      </Tap>
    </BottomSheet>
  )
}

const Source = ({ title, art }: { title: string; art: ArtSpec }) => (
  <View style={styles.source}>
    <SourceArt {...art} />
    <Shrink>
      <TaText raw style={{ family: 'jp', size: 13, weight: 400, lineHeight: 1.5, color: 'text2' }}>
        {title}
      </TaText>
    </Shrink>
  </View>
)

const TITLE = { family: 'cn', size: 20, weight: 800, lineHeight: 1.4, color: 'text' } as const
const LINE = { family: 'cn', size: 14, weight: 400, lineHeight: 1.55, color: 'text' } as const
const SKIP = { family: 'cn', size: 14, weight: 400, color: 'text2' } as const

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    justifyContent: 'space-between',
    paddingTop: 4,
    paddingRight: 12,
    paddingLeft: 20,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  source: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 8,
    marginHorizontal: 20,
  },
  reason: { flexDirection: 'row', alignItems: 'flex-start', gap: 12, marginHorizontal: 20 },
  cloud: { marginTop: 2 },
  email: { marginTop: 16, marginHorizontal: 20 },
  // The chips are lower than the room that fingers need.
  providers: { marginTop: 6, marginBottom: -2, marginHorizontal: 20 },
  skip: { alignSelf: 'center', justifyContent: 'center', paddingHorizontal: 12 },
})
