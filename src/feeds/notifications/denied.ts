/** Shown if the user turns on notifications but denies the permission. */
export const NOTIFY_DENIED = '没有通知权限，到系统设置里给 Tavolin 打开通知'
