export { redirectSystemPath } from '@/shell/start/system-path'
