/** The memory that a phone needs for each model, as phones are sold. */
export const NEEDED_GB = { sensevoice: 4, parakeet: 6 }
