/*
 * Passes conference requests to the client and folds its separate answers for success and failure
 * into one callback, whose first argument tells them apart.
 */
import { client } from '../client/client'
import { answers } from './helpers'

/** Gets 0 and the server's answer, or an error code alone. */
type Outcome = (errorCode: number, response?: string) => void

/**
 * The session id crosses as text, so 12 and "12" mean the same session.
 */
export const sendConferenceRequestEx = (
  sessionId: string | number,
  roomId: string,
  request: string,
  data: string,
  advance: boolean,
  callback?: Outcome,
) =>
  client.sendConferenceRequest(
    String(sessionId),
    roomId,
    request,
    data,
    ...answers<string>(response => callback?.(0, response), callback),
    advance === true,
  )

export const sendConferenceRequest = (
  sessionId: string | number,
  roomId: string,
  request: string,
  data: string,
  callback?: Outcome,
) => sendConferenceRequestEx(sessionId, roomId, request, data, false, callback)
