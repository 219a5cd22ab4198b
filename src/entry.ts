// The order matters: the database engine gets ready while the rest of the app's code is read.
import '@/shell/start/warm-up'
import 'expo-router/entry'
