import { useIsFocused } from 'expo-router'
import type { ReactElement } from 'react'
import { PageOnShow } from '@/core/db/live-tables'
import { PageBoundary } from '../error-boundaries'

type Props = { route: { name: string }; children: ReactElement }

/** What lies around each page of the tabs. */
export const pageLayout = (props: Props) => <PageLayout {...props} />

const PageLayout = ({ route, children }: Props) => (
  <PageOnShow value={useIsFocused()}>
    <PageBoundary route={route}>{children}</PageBoundary>
  </PageOnShow>
)
