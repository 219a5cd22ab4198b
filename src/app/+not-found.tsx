import { Redirect } from 'expo-router'

/** Unknown URLs open the app's start page. */
export default function NotFound() {
  return <Redirect href="/" />
}
