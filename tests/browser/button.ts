import type { Page } from '@playwright/test'

/** Finds a button by its full name. */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
