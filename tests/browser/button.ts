import type { Page } from '@playwright/test'

/** By its whole name. */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
