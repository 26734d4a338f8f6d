/** Where the app finds the sandbox on its own origin. */
export const mountPath = '/sandbox'

/** Addresses of files that the sandbox serves begin with this until they leave it. */
export const ownFiles = 'sandbox://'
