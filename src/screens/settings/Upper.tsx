import { View } from 'react-native'
import { useAccount } from '@/core/gate/account-state'
import { sizeSample, studyingJapanese, textSizeLabel } from '@/core/lang/current'
import { activeFlow, useFlows } from '@/core/settings/flow-store'
import { useSettings } from '@/core/settings/settings'
import { speedLabel } from '@/core/settings/speed'
import { useScene } from '@/core/state/frozen'
import { useUndrawn } from '@/core/state/notice'
import type { ControlTapProps } from '@/nav/tap'
import { OTHER } from '@/registry'
import { useDesigned } from '@/scenes/demo'
import { useMtStatus } from '@/translate/mt-stores'
import { VOICE_LABEL, VOICE_TIP } from '@/translate/speech/cloud-voice'
import { Panel } from '@/ui/kit/panel'
import { SettingRow, SettingsCard, SettingsGroup } from '@/ui/kit/settings-rows'
import { AccountCard } from './AccountCard'
import { langValueText } from './language/lang-options'
import {
  HANZI_LABEL,
  HEADPHONE_LABEL,
  HOME_TAB_LABEL,
  jpStepLabel,
  KARAOKE_MODE_LABEL,
  RULES_EDITION,
  translatorLabel,
  ZH_MODE_LABEL,
} from './model/setting-labels'
import { JP_STEP, jpStepToSlider, scaleToSlider } from './model/settings-actions'
import { FlipRow, SliderRow, SwitchRow, ValueRow } from './rows'
import { useSettingsUi } from './settings-ui'

const percent = (factor: number) => `${Math.round(factor * 100)}%`

export function Upper() {
  const isScene = useScene()
  const Card = isScene ? Panel : SettingsCard
  return (
    <>
      <View style={{ height: 14 }} />
      <Card>
        <AccountCard />
      </Card>
      <General />
      <Reading />
      <Playing />
      <OnTheWay />
    </>
  )
}

function General() {
  const { studyLang, nativeLang, uiLang, hanzi } = useSettings(({ s }) => s)
  const designed = useDesigned(({ about }) => about)
  const { setLangSheet } = useSettingsUi.getState()
  return (
    <SettingsGroup label="通用">
      {designed ? (
        <ValueRow icon="hanzi" label="中文用字" value={HANZI_LABEL[hanzi]} />
      ) : (
        <>
          <ValueRow
            icon="translate"
            label="目标语言"
            value={langValueText('study', studyLang)}
            tap={{ onPress: () => setLangSheet('study') }}
          />
          <ValueRow
            icon="hanzi"
            label="母语"
            value={langValueText('native', nativeLang)}
            tap={{ onPress: () => setLangSheet('native') }}
          />
          <ValueRow
            icon="textSize"
            label="界面语言"
            value={langValueText('ui', uiLang)}
            tap={{ onPress: () => setLangSheet('ui') }}
          />
          <FlipRow icon="tabToday" label="首页默认显示" setting="homeTab" labels={HOME_TAB_LABEL} />
          <FlipRow
            icon="volume"
            label="朗读声音"
            tip={VOICE_TIP}
            setting="voice"
            labels={VOICE_LABEL}
          />
        </>
      )}
      {designed ? (
        <ValueRow
          last
          icon="update"
          label="口语规则"
          value={designed.rulesVersion}
          tip={designed.rulesTip}
          helpKey="rules.help"
        />
      ) : (
        <SettingRow icon="update" label="口语规则" value={RULES_EDITION} />
      )}
    </SettingsGroup>
  )
}

function Reading() {
  const isScene = useScene()
  const s = useSettings(state => state.s)
  const { setPopup } = useSettingsUi.getState()
  return (
    <SettingsGroup label="读">
      <SliderRow
        icon="textSize"
        label={textSizeLabel()}
        setting="jpStep"
        k="jpSize"
        value={jpStepLabel(s.jpStep)}
        position={jpStepToSlider(s.jpStep)}
        ends={[sizeSample(), sizeSample()]}
        step={JP_STEP}
      />
      {studyingJapanese() && (
        <SliderRow
          mono
          icon="brightness"
          label="读过的汉字亮度"
          setting="kanjiBrightness"
          k="kanji"
          value={`${s.kanjiBrightness}%`}
          position={s.kanjiBrightness / 100}
        />
      )}
      {isScene ? (
        <ValueRow
          icon="translate"
          label="中文行和「其实」"
          value={ZH_MODE_LABEL[s.zhMode]}
          tip="机翻（Apple 翻译），在手机上翻。"
          helpKey="zh.help"
          tap={{ onPress: () => setPopup('zh') }}
        />
      ) : (
        <LineRows />
      )}
      <TranslatorRow />
    </SettingsGroup>
  )
}

/** How a line of the transcript looks. */
function LineRows() {
  const s = useSettings(state => state.s)
  return (
    <>
      <SwitchRow
        icon="subtitles"
        label="显示原文"
        tip="关掉后字幕只留译文；没登录时原文照样显示"
        setting="showPrimary"
      />
      <SwitchRow
        icon="subtitles"
        label="注音"
        tip="词块上面的假名读音行。关掉后汉字词只留原文一行"
        setting="furigana"
      />
      <SwitchRow
        icon="subtitles"
        label="显示第二行"
        tip="汉字的注脚行。关掉后只留假名读音一行"
        setting="kanji"
      />
      <SwitchRow icon="subtitles" label="片假名配英文" setting="katakanaEnglish" />
      <SwitchRow
        icon="subtitles"
        label="查不到的片假名问翻译"
        tip="片假名表里没有的词（新造词、外国人名），把词发给翻译服务要英文；结果存本机，同一个词不再问"
        setting="katakanaGoogle"
      />
      <SliderRow
        mono
        icon="textSize"
        label="日文上行大小"
        setting="kanaScale"
        value={percent(s.kanaScale)}
        position={scaleToSlider(s.kanaScale)}
        ends={['小', '大']}
      />
      <SliderRow
        mono
        icon="textSize"
        label="日文下行大小"
        setting="bottomScale"
        value={percent(s.bottomScale)}
        position={scaleToSlider(s.bottomScale)}
        ends={['小', '大']}
      />
      <SliderRow
        mono
        icon="brightness"
        label="日文上行亮度"
        setting="toneTop"
        value={percent(s.toneTop)}
        position={s.toneTop}
        ends={['暗', '亮']}
      />
      <SliderRow
        mono
        icon="brightness"
        label="译文亮度"
        setting="toneSecondary"
        value={percent(s.toneSecondary)}
        position={s.toneSecondary}
        ends={['暗', '亮']}
      />
      <SwitchRow
        icon="subtitles"
        label="卡拉OK 高亮"
        tip="念到的词盖一块浅色底；关掉后不标当前词"
        setting="karaoke"
      />
      <SwitchRow
        icon="subtitles"
        label="口语点线"
        tip="口语点在词下面画一条类别色的点线；关掉后不再标口语点"
        setting="colloquial"
      />
      <FlipRow
        icon="subtitles"
        label="高亮方式"
        tip="意群：念到的一组词一起亮。逐词：一个词一个词亮。"
        setting="karaokeMode"
        labels={KARAOKE_MODE_LABEL}
      />
    </>
  )
}

const SCENE_TIP =
  '中文行和「其实」用哪家机翻，默认 Apple 翻译，也能换 Google、DeepSeek、OpenAI 或自己的接口'

function TranslatorRow() {
  const isScene = useScene()
  const chosen = useSettings(({ s }) => s.translator)
  const status = useMtStatus(state => state.status)
  const now = isScene || !status ? translatorLabel(chosen) : translatorLabel(status.provider)
  return (
    <ValueRow
      last
      icon="plug"
      label="翻译服务"
      value={!isScene && status?.enabled === false ? '关' : now}
      tip={isScene ? SCENE_TIP : '没有中文的句子用机翻补，句子会发给翻译服务。'}
      helpKey={isScene ? 'translator.help' : undefined}
      tap={{ onPress: () => useSettingsUi.getState().setTranslateSheet(true) }}
    />
  )
}

function Playing() {
  const { repeat, repeatCount, speed } = useSettings(({ s }) => s)
  const { setPicker, setPopup } = useSettingsUi.getState()
  const isScene = useScene()
  return (
    <SettingsGroup label="播放">
      <SwitchRow icon="repeat" label="复读" setting="repeat" k="repeat" />
      <ValueRow
        icon="repeatCount"
        label="复读遍数"
        value={repeatCount === 'inf' ? '一直' : `${repeatCount} 遍`}
        dim={repeat ? 1 : 0.45}
        tap={useExtraTap(1, () => setPicker(true))}
      />
      <SwitchRow icon="autoPause" label="自动暂停" setting="autoPause" k="autoPause" />
      <ValueRow
        last={isScene}
        mono
        icon="speed"
        label="速度"
        value={speedLabel(speed)}
        tap={{ onPress: () => setPopup('speed') }}
      />
      {!isScene && <FlowsRow />}
      {!isScene && <ShadowKeepRow />}
    </SettingsGroup>
  )
}

const FLOWS_TIP = '打开播放页的「学习模式」，每一句按这套步骤自动走。练习 / 听写只能放在最后一步。'

function FlowsRow() {
  const active = useFlows(({ state }) => activeFlow(state))
  return (
    <ValueRow
      icon="flow"
      label="学习流"
      value={active?.name ?? '还没有'}
      tip={FLOWS_TIP}
      tap={{ onPress: () => useSettingsUi.getState().setFlowsPage(true) }}
    />
  )
}

const SHADOW_KEEP_TIP =
  '跟读的录音只存在这台手机上，不上传、不同步。按录的时间算，到期自动删掉；同一句再录会覆盖。'

function ShadowKeepRow() {
  const days = useSettings(({ s }) => s.shadowKeepDays)
  return (
    <ValueRow
      last
      icon="shadow"
      label="跟读录音保留"
      value={`${days} 天`}
      tip={SHADOW_KEEP_TIP}
      tap={{ onPress: () => useSettingsUi.getState().setPopup('shadowKeep') }}
    />
  )
}

function OnTheWay() {
  return (
    <SettingsGroup label="路上收藏">
      {useScene() && <DesignedKeys />}
      <SwitchRow last icon="volume" label="收藏提示音" setting="collectSound" k="collectSound" />
    </SettingsGroup>
  )
}

/** Keys that no device has yet on which the app runs. */
function DesignedKeys() {
  const headphoneDouble = useSettings(({ s }) => s.headphoneDouble)
  return (
    <>
      <ValueRow
        icon="headphones"
        label="耳机按两下"
        value={HEADPHONE_LABEL[headphoneDouble]}
        tap={useExtraTap(2)}
      />
      <ValueRow icon="actionButton" label="操作按钮和锁屏控件" tap={useExtraTap(3)} />
    </>
  )
}

/** What a row does that only the page of a signed-in user has among its controls. */
function useExtraTap(n: number, onPress?: () => void): ControlTapProps {
  const isSignedIn = useAccount(({ status }) => status === 'signedIn')
  if (isSignedIn) return { code: 'H11', ot: n, ...(onPress && { onPress }) }
  const note = OTHER.H11.find(row => row.n === n)?.action ?? ''
  return { onPress: onPress ?? (() => useUndrawn.getState().open(note)) }
}
