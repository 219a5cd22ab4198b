import { useState } from 'react'
import { cueNo } from '@/core/labels'
import { CategoryHeader, ShowMoreRow, SpeechPointEntry } from '@/player/parts/point-list'
import type { PointGroup } from '@/scenes/data/point-books'
import { useDemo } from '@/scenes/demo'
import { Panel } from '@/ui/kit/panel'
import { toListRuns } from '@/ui/transcript/hits'
import { SavedLineRow } from '@/ui/transcript/SavedLineRow'
import { FullBleedRow, IDLE, idle, Section } from './parts'

export function GalleryListRows({ only }: { only?: 'points' | 'saved' }) {
  const { pointBooks, studies } = useDemo()
  const group = Object.values(pointBooks).find(({ total }) => total === 47)?.groups[0]
  const cues = studies.find(study => study.cues.some(cue => cue.index === 86 && cue.zh))?.cues
  const [late, early] = [86, 77].map(no => cues?.find(({ index }) => index === no))
  if (!group || !late || !early) return null
  const lineOf = (cue: typeof late) => ({
    no: cueNo(cue.index),
    runs: toListRuns(cue, 'list'),
    kanjiLine: cue.kanjiLine,
    tap: IDLE,
  })
  return (
    <>
      {only !== 'saved' && <Points group={group} />}
      {only !== 'points' && (
        <Section title="SavedLineRow · new（新收的）/ seen（看过的，带做卡片钮）">
          <FullBleedRow gap={16}>
            <Panel>
              <SavedLineRow variant="new" sub="#128" {...lineOf(late)} />
              <SavedLineRow variant="new" sub="#128" {...lineOf(early)} divider={false} />
              <ShowMoreRow tall label="还有 3 句" tap={IDLE} />
            </Panel>
            <Panel>
              <SavedLineRow
                variant="seen"
                sub="12:10"
                {...lineOf(early)}
                zh={early.zh}
                cardTap={idle('做成卡片')}
              />
              <SavedLineRow
                variant="seen"
                sub="12:48"
                {...lineOf(late)}
                zh={late.zh}
                cardTap={idle('做成卡片')}
                divider={false}
              />
            </Panel>
          </FullBleedRow>
        </Section>
      )}
    </>
  )
}

const KNOWN = 'しんどい'

function Points({ group: { cat, label, kinds, count, more, points } }: { group: PointGroup }) {
  const [isKnown, setIsKnown] = useState(true)
  const [isExpanded, setIsExpanded] = useState(false)
  const shown = isExpanded ? points : [...points.slice(0, 3), ...points.slice(-1)]
  return (
    <Section title="CategoryHeader · SpeechPointEntry（最后一条熟了，点「撤回」切换）· ShowMoreRow（点了展开）">
      <FullBleedRow>
        <CategoryHeader cat={cat} text={`${label} · ${kinds} 种 · ${count} 处`} />
        <Panel>
          {shown.map((point, index) => (
            <SpeechPointEntry
              key={point.text}
              cat={point.cat}
              surface={point.text}
              standard={point.to}
              count={point.count}
              gloss={point.mean}
              tap={IDLE}
              lines={point.cues.map(line => ({ no: cueNo(line), tap: IDLE }))}
              known={
                isKnown && point.text === KNOWN
                  ? { undoTap: { onPress: () => setIsKnown(false) } }
                  : undefined
              }
              divider={index < shown.length - 1}
            />
          ))}
          {!isExpanded && (
            <ShowMoreRow label={`还有 ${more} 个`} tap={{ onPress: () => setIsExpanded(true) }} />
          )}
        </Panel>
      </FullBleedRow>
    </Section>
  )
}
