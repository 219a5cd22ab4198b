export { QuickScreen as default } from '@/screens/quick/QuickScreen'
