/** Memory that a phone needs for each model, as advertised. */
export const NEEDED_GB = { sensevoice: 4, parakeet: 6 }
