import { databases } from '@/platform/database'

databases.warmUp()
