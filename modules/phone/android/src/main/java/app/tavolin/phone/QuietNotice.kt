package app.tavolin.phone

import android.app.PendingIntent
import android.app.Service
import android.util.Log
import androidx.core.app.NotificationChannelCompat
import androidx.core.app.NotificationCompat
import androidx.core.app.NotificationManagerCompat

/** What Android wants to be seen of a service in the foreground. It makes no sound, and opens the app. */
internal fun Service.quietNotice(channel: String, name: CharSequence, icon: Int): NotificationCompat.Builder {
  val kind = NotificationChannelCompat.Builder(channel, NotificationManagerCompat.IMPORTANCE_LOW)
  NotificationManagerCompat.from(this).createNotificationChannel(kind.setName(name).build())
  val app = packageManager.getLaunchIntentForPackage(packageName)?.let {
    PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE)
  }
  return NotificationCompat.Builder(this, channel)
    .setSmallIcon(icon)
    .setContentIntent(app)
    .setForegroundServiceBehavior(NotificationCompat.FOREGROUND_SERVICE_DEFERRED)
}

/**
 * Such a service can begin only while the app is in front, and the user may leave it just then. What
 * it is for then goes on for as long as it can. Answers whether the service could begin.
 */
internal fun unlessInBackground(start: () -> Unit): Boolean =
  try {
    start()
    true
  } catch (error: IllegalStateException) {
    Log.w("Tavolin", "What goes on in the background may be interrupted", error)
    false
  }
