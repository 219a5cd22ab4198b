import { useState } from 'react'
import { useAccount } from '@/core/gate/account-state'
import { useGate } from '@/core/gate/gate'
import { artOf } from '@/design/art/art-spec'
import { Button } from '@/ui/kit/buttons'
import { ItemHeader } from '@/ui/pages/headers/ItemHeader'
import { LoginEntry } from '@/ui/pages/headers/LoginEntry'
import { PageHeader } from '@/ui/pages/headers/PageHeader'
import { Skeleton } from '@/ui/pages/headers/Skeleton'
import { SourceHeader } from '@/ui/pages/headers/SourceHeader'
import { ARTICLE, EPISODE, SHOW, SHOW_COVER, SITE } from './demo-world'
import { Chips, FullBleed, Sample } from './parts'

const GATES = ['neverSignedIn', 'signedOut', 'expired', 'unverified', 'signedIn'] as const

export function Headers() {
  const [isOn, setIsOn] = useState(false)
  const gate = useGate(state => state.open)
  const setGate = (name: string) => {
    const problem = name === 'expired' || name === 'unverified' ? name : null
    const status = problem ? 'signedOut' : (name as 'neverSignedIn' | 'signedOut' | 'signedIn')
    useAccount.setState({ status, problem })
  }
  const show = { name: SHOW.title, tap: {} }
  return (
    <>
      <Sample name={`sign-in ${gate ? 'asked' : 'not asked'} (needs "scene" off)`}>
        <Chips names={GATES} on={[]} onPress={setGate} />
        <LoginEntry />
      </Sample>
      <FullBleed>
        <PageHeader
          variant="article"
          title={ARTICLE.title}
          show={{ name: SITE.title, tap: {} }}
          meta="10月25日 · 4 分钟 · 12 句"
          origin={{ label: '原网页', tap: {} }}
        />
        <PageHeader variant="article" title={ARTICLE.title} meta="10月25日" />
        <PageHeader variant="points" title={EPISODE.title} meta="12 个口语点，3 个已熟" />
      </FullBleed>
      <FullBleed>
        <ItemHeader
          art={SHOW_COVER}
          artTap={{ labelOverride: '封面' }}
          title={`#128 ${EPISODE.title}`}
          show={show}
          meta="10月4日 · 34 分"
          status={{ status: 'transcribed', text: '文稿好了，412 句' }}
          actions={
            <>
              <Button flex variant="primary" height={40} icon="play" label="播放" tap={{}} />
              <Button flex variant="outline" height={40} label="口语点" tap={{}} />
            </>
          }
        />
        <ItemHeader
          art={SHOW_COVER}
          title={EPISODE.title}
          meta="10月4日"
          status={{ status: 'downloading', text: '下载中 42%' }}
        />
      </FullBleed>
      <FullBleed>
        <SourceHeader
          art={SHOW_COVER}
          title={SHOW.title}
          author={SHOW.author}
          meta="每周一期 · 131 集"
          subscribed={isOn}
          subscribeLabel={isOn ? '已订阅' : '订阅'}
          subscribeTap={{ onPress: () => setIsOn(!isOn) }}
        />
        <SourceHeader
          align="center"
          art={artOf(SITE.art, 72)}
          title={SITE.title}
          subscribed
          subscribeLabel="已订阅"
          subscribeGap={4}
          subscribeTap={{}}
        />
        <Skeleton
          accessibilityLabel="句子加载中"
          lines={[
            { h: 14, w: '86%', tone: 'track' },
            { h: 14, w: '64%', tone: 'track' },
            { h: 10, w: '48%', tone: 'divider' },
          ]}
        />
      </FullBleed>
    </>
  )
}
