export { SourceScreen as default } from '@/screens/source/SourceScreen'
