package app.tavolin.phone

import android.app.Notification
import android.app.NotificationManager
import android.app.Service
import android.content.Context
import android.content.Intent
import android.os.IBinder

private const val CHANNEL = "working"
private const val NOTICE = 72

/** What its notice says. `kind` is how the phone's settings call such notices. */
internal class Work(val kind: String, val title: String, val text: String)

/** Keeps Android from freezing the app behind others while it does what the user waits for. */
class WorkingService : Service() {
  override fun onBind(intent: Intent?): IBinder? = null

  override fun onCreate() {
    running = this
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    if (!unlessInBackground { startForeground(NOTICE, notice()) }) stopSelf()
    return START_NOT_STICKY
  }

  /** From Android 15 on its six hours of the day are over. The app would end with it if it stayed. */
  override fun onTimeout(startId: Int, fgsType: Int) = stopSelf()

  override fun onDestroy() {
    if (running == this) running = null
  }

  private fun notice(): Notification =
    quietNotice(CHANNEL, work.kind, android.R.drawable.stat_notify_sync_noanim)
      .setContentTitle(work.title)
      .setContentText(work.text)
      .setOnlyAlertOnce(true)
      // Swiped away, it would be back with the next per cent.
      .setOngoing(true)
      .build()

  companion object {
    @Volatile private var running: WorkingService? = null
    @Volatile private var work = Work("", "", "")

    /** Answers whether the service runs or is about to. */
    internal fun show(context: Context, next: Work, mayBegin: Boolean): Boolean {
      work = next
      running?.run {
        getSystemService(NotificationManager::class.java).notify(NOTICE, notice())
        return true
      }
      return mayBegin &&
        unlessInBackground { context.startService(Intent(context, WorkingService::class.java)) }
    }

    fun end(context: Context) {
      // It is still there for a moment, but has no notice for what may come next.
      running = null
      context.stopService(Intent(context, WorkingService::class.java))
    }
  }
}
