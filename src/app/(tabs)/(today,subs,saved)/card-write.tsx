export { CardWriteScreen as default } from '@/screens/card/CardWriteScreen'
