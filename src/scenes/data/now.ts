/** The current time in the demo data, which its relative dates are based on. */
export const DEMO_NOW = Date.parse('2025-10-25T12:30:00+09:00')
