export * from './imageHelper'
