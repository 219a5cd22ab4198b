export { OpeningScreen as default } from '@/screens/opening/OpeningScreen'
