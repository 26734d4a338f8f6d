/** The account that an app user has in the chat. */
export const setImUserId = (userId: string | number) => `${userId}-1`
