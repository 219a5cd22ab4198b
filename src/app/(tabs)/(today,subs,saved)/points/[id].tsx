export { PointsScreen as default } from '@/screens/points/PointsScreen'
