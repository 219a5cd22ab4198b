import { BackgroundTaskResult, registerTaskAsync } from 'expo-background-task'
import { defineTask } from 'expo-task-manager'
import type { BackgroundTasks } from './types'

export const backgroundTasks: BackgroundTasks = {
  define(name, run) {
    defineTask(name, async () =>
      (await run()) ? BackgroundTaskResult.Success : BackgroundTaskResult.Failed,
    )
  },
  register: (name, minIntervalMin) => registerTaskAsync(name, { minimumInterval: minIntervalMin }),
}
