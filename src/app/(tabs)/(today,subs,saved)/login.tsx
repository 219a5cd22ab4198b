import { LazyPage } from '@/shell/lazy-pages/LazyPage'

export default () => <LazyPage name="LoginScreen" />
