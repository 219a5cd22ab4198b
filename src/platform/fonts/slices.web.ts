import { faces } from './generated/slices'
import { bringFaces } from './index.web'

bringFaces(faces)
