/** When the demo world is seen: its days are told from here. */
export const DEMO_NOW = Date.parse('2025-10-25T12:30:00+09:00')
