import { chromeInline } from './line-box'
import type { DrawLine } from './ta-layout'

const SPAN = { lineHeight: 0 }

/** Browsers set lines as the design has it, by their main font. */
export const drawnLine: DrawLine = ([main], height) => {
  const scale = layoutScale()
  // They cut heights to 1/64 of a pixel and round the size of letters to whole ones. Rounding
  // errors of ours mustn't cost one.
  const lineHeight = height + 0.005 / scale
  const size = main!.size * (1 + 1e-9)
  const { top } = chromeInline({ ...main!, size, lh: { px: lineHeight } }, scale)
  return { lineHeight, height, baseline: top / scale, span: SPAN }
}

let known = { ratio: 0, scale: 0 }

/**
 * The pixels to which the browser rounds when it sets text. They are those of the device, but an
 * emulated device is drawn large only after all has been set.
 */
function layoutScale(): number {
  const ratio = window.devicePixelRatio
  if (known.ratio !== ratio) {
    const probe = document.createElement('div')
    probe.style.border = '0.01px solid'
    document.body.append(probe)
    // The thinnest border is a pixel wide.
    const isEmulated = getComputedStyle(probe).borderTopWidth === '1px'
    probe.remove()
    known = { ratio, scale: isEmulated ? 1 : ratio }
  }
  return known.scale
}
