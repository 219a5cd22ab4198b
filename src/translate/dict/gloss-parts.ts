// 穿（鞋、裤子）、戴；带 has three ways to say two things: what stands in brackets belongs together.

/** The things that a gloss says: 顺利地；苗条 are two. */
export const thingsOf = (gloss: string): string[] => gloss.split(/；(?![^（]*）)/)

/** The ways to say a thing: 看、读. */
export const partsOf = (said: string): string[] => said.split(/、(?![^（]*）)/)

/** The first way of the first thing. */
export const firstOf = (gloss: string): string => gloss.split(/[、；](?![^（]*）)/)[0]!

export const withoutBrackets = (gloss: string): string => gloss.replace(/（[^）]*）/g, '')
