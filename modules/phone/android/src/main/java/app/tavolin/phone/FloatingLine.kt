package app.tavolin.phone

import android.graphics.Canvas
import android.graphics.Paint
import android.text.SpannableStringBuilder
import android.text.Spanned
import android.text.style.ReplacementSpan
import expo.modules.kotlin.records.Field
import expo.modules.kotlin.records.Record
import expo.modules.kotlin.types.OptimizedRecord
import kotlin.math.roundToInt

// These fields are documented in src/platform/floating/types.ts.

@OptimizedRecord
class FloatingLine : Record {
  @Field val pieces: List<FloatingPiece> = emptyList()
  @Field val chinese: String = ""
  @Field val size: Float = 0f
  @Field val faces: FloatingFaces = FloatingFaces()
  @Field val light: FloatingColors = FloatingColors()
  @Field val dark: FloatingColors = FloatingColors()
  @Field val openLabel: String = ""
  @Field val closeLabel: String = ""

  fun withReadings(readingColor: Int): CharSequence {
    val text = SpannableStringBuilder()
    for (piece in pieces) {
      val start = text.length
      text.append(piece.text)
      val reading = piece.reading ?: continue
      val span = ReadingSpan(reading, piece.pad, readingColor)
      text.setSpan(span, start, text.length, Spanned.SPAN_EXCLUSIVE_EXCLUSIVE)
    }
    return text
  }
}

@OptimizedRecord
class FloatingPiece : Record {
  @Field val text: String = ""
  @Field val reading: String? = null
  @Field val pad: Float = 0f
}

@OptimizedRecord
class FloatingFaces : Record {
  @Field val line: String = ""
  @Field val chinese: String = ""
}

@OptimizedRecord
class FloatingColors : Record {
  @Field val ground: String = ""
  @Field val edge: String = ""
  @Field val text: String = ""
  @Field val aside: String = ""
}

/** Draws a part of a line with its furigana above. Lengths are multiples of the text size. */
private class ReadingSpan(
  private val reading: String,
  private val pad: Float,
  private val color: Int,
) : ReplacementSpan() {
  override fun getSize(paint: Paint, text: CharSequence, start: Int, end: Int, metrics: Paint.FontMetricsInt?): Int {
    if (metrics != null) {
      paint.getFontMetricsInt(metrics)
      metrics.ascent = (-1.55f * paint.textSize).roundToInt()
      metrics.top = metrics.ascent
    }
    return (paint.measureText(text, start, end) + 2 * pad * paint.textSize).roundToInt()
  }

  override fun draw(
    canvas: Canvas, text: CharSequence, start: Int, end: Int,
    x: Float, top: Int, y: Int, bottom: Int, paint: Paint,
  ) {
    val left = x + pad * paint.textSize
    canvas.drawText(text, start, end, left, y.toFloat(), paint)
    val small = Paint(paint)
    small.textSize = 0.6f * paint.textSize
    small.color = color
    // Furigana can extend over adjacent characters.
    val middle = left + paint.measureText(text, start, end) / 2
    canvas.drawText(reading, middle - small.measureText(reading) / 2, y - 0.95f * paint.textSize, small)
  }
}
