import type { NavState } from '../nav-state'

// Stands in for the router in unit tests: records calls in `asked`, and answers from `open`.

export const asked: string[] = []
export const open: { state?: NavState; canGoBack: boolean } = { canGoBack: false }

const note =
  (what: string) =>
  (detail: string | number = ''): void =>
    void asked.push(`${what} ${detail}`.trim())

export const appRouter = {
  push: note('push'),
  replace: note('replace'),
  navigate: note('navigate'),
  dismiss: note('dismiss'),
  back: note('back'),
  startAnew: () => asked.push('start anew'),
  canGoBack: () => open.canGoBack,
  state: () => open.state,
  wholeState: () => open.state,
  remove: () => asked.push('remove'),
  change: ({ routes }: NavState) => {
    const pages = routes.map(({ state }) => state?.routes.map(({ name }) => name).join(' '))
    asked.push(`change ${pages.join(' | ')}`)
  },
}
