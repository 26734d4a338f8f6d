export * from './decideTransfer'
export * from './families'
export * from './startInspection'
