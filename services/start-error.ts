/** Keeps the host from starting. Its message is one sentence that tells a person what to do. */
export class StartError extends Error {}
