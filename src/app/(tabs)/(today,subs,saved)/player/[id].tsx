import { PlaceholderRoute } from '@/nav/placeholder'

export default () => <PlaceholderRoute route="player" />
