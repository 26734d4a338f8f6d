export * from './families'
export * from './startInspection'
