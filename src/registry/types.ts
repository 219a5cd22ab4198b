import type { ScreenCode } from '@/nav/codes'

/** What the phone does for a control; `undrawn` stands for a feature that is not built. */
export type SystemCall = 'undrawn' | 'copy' | 'openUrl' | 'share' | 'saveToPhotos'

/**
 * How a control leads to its screen when it doesn't simply open it. `returnTo`: back to the page if
 * it lies below. `toRoot`: to the first page of its tab. `replace`: in place of the page on show.
 * The others open and close the sign-in sheet; `gateThenPush` leaves what it was opened for waiting.
 */
export type Way = 'returnTo' | 'toRoot' | 'replace' | 'openGate' | 'closeGate' | 'gateThenPush'

/**
 * What a tap does. `action` is the sentence that the sheet for missing features shows; a row
 * that can open that sheet has to have one.
 */
export type Deed =
  /** Leads to another screen. */
  | { kind: 'go'; target: ScreenCode; way?: Way; call?: undefined; action?: string }
  /** A feature without a screen. */
  | { kind: 'undrawn'; target: null; call?: undefined; action: string }
  /** Hands over to the phone. */
  | { kind: 'system'; target: null; call: SystemCall; action: string }
  /**
   * `back`: to where the user came from. `state`: the screen itself handles it. `disabled`: drawn,
   * not usable now. `covered`: lies under a sheet. `none`: inert.
   */
  | {
      kind: 'back' | 'state' | 'disabled' | 'covered' | 'none'
      target: null
      call?: undefined
      action?: string
    }

export type ControlKind = Deed['kind']

/** Accessibility state as designed; a screen that knows better passes its own. */
export type ControlAria = {
  role?: 'switch' | 'option' | 'radio' | 'tab'
  pressed?: boolean
  checked?: boolean
  current?: true
  expanded?: boolean
}

/** In points of the 390 × 844 design frame. Pages that scroll run on below it. */
export type Rect = { x: number; y: number; w: number; h: number }

/** One control of a screen. */
export type ControlEntry<Name extends string = string> = Deed & {
  /**
   * The control's place in the table, by which test ids know it. It says nothing about the order on
   * screen and never changes: new controls go to the end.
   */
  index: number
  /** What screens call it. The tabs of the bottom bar and the mini player have one name everywhere. */
  name: Name
  /**
   * `aria`: read out by this label. `text`: by what the control shows or its screen says, so that
   * it can change. `demo`: the label tells of the demo, so on the user's data it counts as `text`.
   */
  labelFrom: 'aria' | 'text' | 'demo'
  label: string
  /** The part of the screen that holds the control. */
  context?: string
  aria?: ControlAria
  /** Shown in a bubble when a `state` control is tapped. */
  tip?: string
  input?: 'text' | 'range'
  placeholder?: string
  rect: Rect
}

/** A gesture without a control of its own, or a step that happens by itself (`auto`). */
export type OtherEntry = Exclude<Deed, { kind: 'system' }> & {
  n: number
  /** Where or when. A text with 长按 makes it a long press. */
  what: string
  auto?: true
}

/** What a table holds: its controls, and of the rest whatever the screen has. */
export type ScreenTable<Name extends string = string> = {
  controls: readonly ControlEntry<Name>[]
  other?: readonly OtherEntry[]
  /** Placeholder texts of the screen's inputs, from top to bottom. */
  texts?: { readonly placeholders: readonly string[] }
  /** Texts that may end in an ellipsis where they don't fit. */
  ellipsis?: readonly string[]
}

/** Everything designed for one screen code. */
export type ScreenDesign<Name extends string = string> = Required<ScreenTable<Name>> & {
  byName: ReadonlyMap<string, ControlEntry<Name>>
}
