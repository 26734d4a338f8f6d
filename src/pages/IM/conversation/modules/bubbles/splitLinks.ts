/** Ends before the point or bracket that closes the sentence. Chinese words may follow without a blank. */
const address = /(https?:\/\/[\w\-.~:/?#[\]@!$&'()*+,;=%]*[\w\-~/#&=%])/i

/** The parts of a text; each second one is a web address. */
export const splitLinks = (text: string) => text.split(address)
