package app.tavolin.phone

import android.content.Context
import android.os.LocaleList
import android.view.inputmethod.InputMethodManager
import android.widget.EditText
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.util.Locale

/** Reports the languages of the phone's keyboards, and asks them for Japanese. */
class KeyboardsModule : Module() {
  private val keyboards: InputMethodManager
    get() {
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      return context.getSystemService(Context.INPUT_METHOD_SERVICE) as InputMethodManager
    }

  override fun definition() = ModuleDefinition {
    Name("Keyboards")

    // Returns the layouts that the user has enabled in each keyboard, or all of a keyboard's
    // layouts if Android doesn't know.
    AsyncFunction("layouts") {
      keyboards.enabledInputMethodList.map { keyboard ->
        keyboards.getEnabledInputMethodSubtypeList(keyboard, false)
          .ifEmpty { List(keyboard.subtypeCount, keyboard::getSubtypeAt) }
          .map {
            @Suppress("DEPRECATION") // Older keyboards only set this property.
            mapOf("mode" to it.mode, "language" to it.languageTag.ifEmpty { it.locale })
          }
      }
    }

    AsyncFunction("askForJapanese") { field: EditText ->
      field.imeHintLocales = LocaleList(Locale.JAPANESE)
      keyboards.restartInput(field)
    }.runOnQueue(Queues.MAIN)
  }
}
