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

/** A JPEG has no transparency, and Android leaves black where there was some. */
class WhiteGroundModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinWhiteGround")

    AsyncFunction("putOnWhite") { picture: Uri -> putOnWhite(picture) }
      .runOnQueue(appContext.backgroundCoroutineScope)
  }

  /** Answers where the picture stands on white, or nothing when nobody can see through it. */
  private fun putOnWhite(picture: Uri): String? {
    val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
    val source = readTransparent(context.contentResolver, picture) ?: return null
    // Below what is there: a second picture of this size may be more than a phone has room for.
    Canvas(source).drawColor(Color.WHITE, PorterDuff.Mode.DST_OVER)
    val file = File.createTempFile("on-white", ".jpg", context.cacheDir)
    file.outputStream().use { source.compress(Bitmap.CompressFormat.JPEG, 100, it) }
    source.recycle()
    return Uri.fromFile(file).toString()
  }

  /** Photos, which are large and never transparent, are not even decoded. */
  private fun readTransparent(resolver: ContentResolver, picture: Uri): Bitmap? {
    val facts = BitmapFactory.Options().apply { inJustDecodeBounds = true }
    resolver.openInputStream(picture)?.use { BitmapFactory.decodeStream(it, null, facts) }
    if (facts.outMimeType !in MAY_BE_TRANSPARENT) return null
    val options = BitmapFactory.Options().apply { inMutable = true }
    val bitmap = resolver.openInputStream(picture)?.use { BitmapFactory.decodeStream(it, null, options) }
    if (bitmap == null || bitmap.hasAlpha()) return bitmap
    bitmap.recycle()
    return null
  }

  private companion object {
    val MAY_BE_TRANSPARENT = setOf("image/png", "image/webp", "image/gif")
  }
}
