import { RestPage } from '@/shell/rest/RestPage'

export default () => <RestPage name="DevPage" />
