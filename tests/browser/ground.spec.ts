import { expect, test } from '@playwright/test'

test('the platform lab opens', async ({ page }) => {
  await page.goto('/dev/platform')
  await expect(page.getByTestId('lab-ready')).toBeVisible()
})
