/** Like the text for phones, but points to the browser's settings. */
export const NOTIFY_DENIED = '没有通知权限，在浏览器里允许这个网站发通知'
