import { faces } from './generated/slices'
import { provideFaces } from './index.web'

provideFaces(faces)
