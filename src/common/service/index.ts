export * from './display'
export * from './modules/common'
