import { Redirect } from 'expo-router'

/** An address that leads nowhere opens the app as if it had none. */
export default function NotFound() {
  return <Redirect href="/" />
}
