/** The chat client library. The app reaches it through `openChat` of src/session/chat.ts, which loads it. */
export * from './client/callKit'
export * from './config'
export * from './VeskManager'
