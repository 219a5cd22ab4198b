package app.tavolin.phone

import android.content.Context
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Shows a notification for work that continues in the background. */
class WorkNotificationModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("WorkNotification")

    Function("show") { kind: String, title: String, text: String, mayBegin: Boolean ->
      WorkNotificationService.show(context, Work(kind, title, text), mayBegin)
    }

    Function("end") {
      WorkNotificationService.end(context)
    }

    OnDestroy {
      WorkNotificationService.end(context)
    }
  }
}
