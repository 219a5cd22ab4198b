export { VideoScreen as default } from '@/screens/youtube/VideoScreen'
