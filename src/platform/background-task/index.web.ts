import type { BackgroundTasks } from './types'

// A browser runs nothing for a closed page. While the app is open in a hidden tab, a timer replaces
// Android's scheduler.

const tasks = new Map<string, () => Promise<boolean>>()
const registered = new Set<string>()

export const backgroundTasks: BackgroundTasks = {
  define(name, run) {
    tasks.set(name, run)
  },
  async register(name, minIntervalMin) {
    const run = tasks.get(name)
    if (!run) throw new Error(`The background task ${name} is not defined`)
    if (registered.has(name)) return
    registered.add(name)
    repeatWhileHidden(run, minIntervalMin * 60_000, `background-task.${name}.startedAt`)
  },
}

/**
 * `startedAtKey` stores the time of the last run in localStorage, so that a reload doesn't reset
 * it.
 */
function repeatWhileHidden(run: () => Promise<boolean>, intervalMs: number, startedAtKey: string) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isRunning = false

  const markStart = () => localStorage.setItem(startedAtKey, String(Date.now()))

  function schedule() {
    clearTimeout(timer)
    if (!document.hidden || isRunning) return
    const dueAt = Number(localStorage.getItem(startedAtKey)) + intervalMs
    timer = setTimeout(work, dueAt - Date.now())
  }

  async function work() {
    isRunning = true
    markStart()
    try {
      await run()
    } catch (error) {
      console.warn('[Tavolin] 后台任务没做成：', error)
    }
    isRunning = false
    schedule()
  }

  // As on Android, the first run comes one interval after registration.
  if (localStorage.getItem(startedAtKey) === null) markStart()
  document.addEventListener('visibilitychange', schedule)
  schedule()
}
