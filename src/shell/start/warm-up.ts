import { databases } from '@/platform/database'
import { fonts } from '@/platform/fonts'

databases.warmUp()
fonts.register()
