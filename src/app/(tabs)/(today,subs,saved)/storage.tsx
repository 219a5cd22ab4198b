export { StorageScreen as default } from '@/screens/storage/StorageScreen'
