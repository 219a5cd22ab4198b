import type { Page } from './test'

/** Finds the question that the app asks new users. */
export const welcome = (page: Page) => page.getByText('你在学什么？')
