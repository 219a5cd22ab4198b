package app.tavolin.phone

import android.content.Context
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Shows a notification for work that continues in the background. */
class WorkingModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("Working")

    Function("show") { kind: String, title: String, text: String, mayBegin: Boolean ->
      WorkingService.show(context, Work(kind, title, text), mayBegin)
    }

    Function("end") {
      WorkingService.end(context)
    }

    OnDestroy {
      WorkingService.end(context)
    }
  }
}
