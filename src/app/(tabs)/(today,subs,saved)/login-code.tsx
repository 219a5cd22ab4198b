export { LoginCodeScreen as default } from '@/screens/login/LoginCodeScreen'
