export { EpisodeScreen as default } from '@/screens/episode/EpisodeScreen'
