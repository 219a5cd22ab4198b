import { HomePart } from '@/shell/home/HomePart'

export default ({ segment }: { segment: string }) => (
  <HomePart name="TabStackLayout" segment={segment} />
)
