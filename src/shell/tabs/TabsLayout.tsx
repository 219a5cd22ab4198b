import { Tabs } from 'expo-router/js-tabs'
import { enableScreens } from 'react-native-screens'
import { BottomBar } from './BottomBar'
import { LoginWall } from './LoginWall'

// On in the phone anyway. In a browser the tabs that are not on show would otherwise stay within
// reach of keyboards and screen readers.
enableScreens()

export const TabsLayout = () => (
  <>
    <Tabs screenOptions={{ headerShown: false }} tabBar={() => <BottomBar />}>
      <Tabs.Screen name="(today)" />
      <Tabs.Screen name="(subs)" />
      <Tabs.Screen name="(saved)" />
    </Tabs>
    <LoginWall />
  </>
)
