// Runs the sync tests again, with Postgres instead of the app's own server.
import './in-process'
import '@/account/sync/sync.test'
