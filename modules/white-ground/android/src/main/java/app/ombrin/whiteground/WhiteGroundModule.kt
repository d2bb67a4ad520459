package app.ombrin.whiteground

import android.content.ContentResolver
import android.graphics.Bitmap
import android.graphics.BitmapFactory
import android.graphics.Canvas
import android.graphics.Color
import android.graphics.PorterDuff
import android.net.Uri
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File

/**
 * Gives transparent images a white background, because Android's JPEG encoder would make the
 * transparent parts black.
 */
class WhiteGroundModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinWhiteGround")

    AsyncFunction("putOnWhite") { imageUri: Uri -> putOnWhite(imageUri) }
      .runOnQueue(appContext.backgroundCoroutineScope)
  }

  /** Returns the address of a copy with a white background, or null if the image is not transparent. */
  private fun putOnWhite(imageUri: Uri): String? {
    val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
    val bitmap = decodeIfTransparent(context.contentResolver, imageUri) ?: return null
    // Draw the background behind the existing pixels. A second bitmap might not fit into memory.
    Canvas(bitmap).drawColor(Color.WHITE, PorterDuff.Mode.DST_OVER)
    val file = File.createTempFile("on-white", ".jpg", context.cacheDir)
    file.outputStream().use { bitmap.compress(Bitmap.CompressFormat.JPEG, 100, it) }
    bitmap.recycle()
    return Uri.fromFile(file).toString()
  }

  /**
   * Returns null if the image is not transparent. JPEG photos are large and never transparent, so
   * reads only their type.
   */
  private fun decodeIfTransparent(resolver: ContentResolver, imageUri: Uri): Bitmap? {
    val info = BitmapFactory.Options().apply { inJustDecodeBounds = true }
    resolver.openInputStream(imageUri)?.use { BitmapFactory.decodeStream(it, null, info) }
    if (info.outMimeType !in TYPES_WITH_TRANSPARENCY) return null
    val options = BitmapFactory.Options().apply { inMutable = true }
    val bitmap = resolver.openInputStream(imageUri)?.use { BitmapFactory.decodeStream(it, null, options) }
    if (bitmap == null || bitmap.hasAlpha()) return bitmap
    bitmap.recycle()
    return null
  }

  private companion object {
    val TYPES_WITH_TRANSPARENCY = setOf("image/png", "image/webp", "image/gif")
  }
}
