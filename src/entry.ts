// The order of these imports matters. The startup trace comes first, to cover everything. Then the
// app starts to open, while the rest of its code is still being evaluated. The phone may start the
// app only for its background task, which has to be registered by the end of this script.
import '@/shell/start/polyfills'
import '@/shell/start/startup-trace'
import '@/shell/start/warm-up'
import '@/shell/lazy-pages/load-lazy-pages'
import 'expo-router/entry'
