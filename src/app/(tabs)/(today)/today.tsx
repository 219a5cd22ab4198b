import { HomePart } from '@/shell/home/HomePart'

export default () => <HomePart name="TodayScreen" />
