/** The chat client library. Start-up and sign-in reach it through `openChat` of src/session/chat.ts, which loads it. */
export * from './conversation'
export * from './iceServers'
export * from './VeskManager'
