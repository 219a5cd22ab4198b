import { useEffect, useState } from 'react'
import { ActivityIndicator } from 'react-native'
import { useSpoken } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { type ColorToken, useTheme } from '@/design/theme'
import { usePlayback } from '@/playback/core/playback-store'

/** What takes no longer would only flicker. */
const SIGN_AFTER_MS = 400

/** Whether what plays has been silent for a while, since its sound is still being fetched. */
export function useFetchingSound(playing: boolean): boolean {
  const isWaiting = usePlayback(({ waiting, loading }) => waiting || loading) && playing
  const [isLong, setIsLong] = useState(false)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setIsLong(true), SIGN_AFTER_MS)
    return () => {
      clearTimeout(timer)
      setIsLong(false)
    }
  }, [isWaiting])
  return isWaiting && isLong
}

type SignProps = { size: number; color: ColorToken }

export function FetchingSign({ size, color }: SignProps) {
  const theme = useTheme()
  const spoken = useSpoken('正在加载')
  return <ActivityIndicator aria-label={spoken} size={size} color={theme.color(color)} />
}

type Props = { playing: boolean; size: number; color?: ColorToken }

/** On the button that plays and pauses. */
export const PlayIcon = ({ playing, size, color = 'text' }: Props) =>
  useFetchingSound(playing) ? (
    <FetchingSign size={size} color={color} />
  ) : (
    <Icon name={playing ? 'pause' : 'play'} size={size} color={color} />
  )
