export { DevPage as default } from '@/dev/DevPage'
