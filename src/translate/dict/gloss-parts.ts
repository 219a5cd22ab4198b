// 穿（鞋、裤子）、戴；带 has two senses, separated by ；, and the first sense has two wordings, separated by 、.
// Brackets belong to the wording before them.

/** Splits a gloss into its senses: 顺利地；苗条 has two. */
export const sensesOfGloss = (gloss: string): string[] => gloss.split(/；(?![^（]*）)/)

/** Splits a sense into its wordings: 看、读. */
export const wordingsOfSense = (sense: string): string[] => sense.split(/、(?![^（]*）)/)

/** Returns the first wording of the first sense. */
export const firstWording = (gloss: string): string => gloss.split(/[、；](?![^（]*）)/)[0]!

export const withoutBrackets = (gloss: string): string => gloss.replace(/（[^）]*）/g, '')
