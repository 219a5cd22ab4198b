/** Told a user who wants notices and refuses the permission for them. */
export const NOTIFY_DENIED = '没有通知权限，到系统设置里给 Tavolin 打开通知'
