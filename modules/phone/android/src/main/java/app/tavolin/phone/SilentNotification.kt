package app.tavolin.phone

import android.app.PendingIntent
import android.app.Service
import android.util.Log
import androidx.core.app.NotificationChannelCompat
import androidx.core.app.NotificationCompat
import androidx.core.app.NotificationManagerCompat

/** The notification that Android requires for a foreground service. Silent; a tap opens the app. */
internal fun Service.silentNotification(channel: String, name: CharSequence, icon: Int): NotificationCompat.Builder {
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
 * Starts a foreground service, which Android allows only while the app is in the foreground; the
 * user can leave it just then. Work then continues without the service for as long as Android lets
 * it. Returns whether the service was started.
 */
internal fun unlessInBackground(start: () -> Unit): Boolean =
  try {
    start()
    true
  } catch (error: IllegalStateException) {
    Log.w("Tavolin", "Couldn't start a foreground service, so background work may be interrupted", error)
    false
  }
