export { Opening as default } from '@/screens/Opening'
