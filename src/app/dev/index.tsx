export { default } from './[name]'
