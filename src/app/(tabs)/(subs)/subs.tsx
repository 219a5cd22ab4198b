export { SubsScreen as default } from '@/screens/subs/SubsScreen'
