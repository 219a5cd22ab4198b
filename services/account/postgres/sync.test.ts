// The same syncs as with the app's own server.
import './in-process'
import '@/account/sync/sync.test'
