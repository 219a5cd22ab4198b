package app.tavolin.phone

import android.graphics.Paint
import com.facebook.react.common.ReactConstants
import com.facebook.react.uimanager.PixelUtil
import com.facebook.react.views.text.ReactTypefaceUtils
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import kotlin.math.ceil

/** Measures text with the same settings as React Native's text views. */
class LetterWidthsModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("LetterWidths")

    Function("of") { text: String, family: String, weight: Int, size: Float ->
      val assets = (appContext.reactContext ?: throw Exceptions.ReactContextLost()).assets
      val paint = Paint(Paint.SUBPIXEL_TEXT_FLAG)
      paint.typeface = ReactTypefaceUtils.applyStyles(null, ReactConstants.UNSET, weight, family, assets)
      paint.textSize = ceil(PixelUtil.toPixelFromDIP(size))
      val widths = FloatArray(text.length)
      paint.getTextWidths(text, widths)
      widths.map { PixelUtil.toDIPFromPixel(it) }
    }
  }
}
