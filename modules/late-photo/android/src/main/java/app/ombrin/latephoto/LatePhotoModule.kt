package app.ombrin.latephoto

import android.net.Uri
import android.webkit.MimeTypeMap
import androidx.core.content.IntentCompat
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File

/**
 * Returns a photo that the user picked after the system had ended the app. The album returns the
 * photo before JavaScript runs, so the activity stores the photo in its intent.
 */
class LatePhotoModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinLatePhoto")

    AsyncFunction<Map<String, Any>?>("take") {
      val activity = appContext.currentActivity ?: return@AsyncFunction null
      val photoUri = IntentCompat.getParcelableExtra(activity.intent, EXTRA_PHOTO, Uri::class.java)
        ?: return@AsyncFunction null
      activity.intent.removeExtra(EXTRA_PHOTO)

      val mimeType = activity.contentResolver.getType(photoUri)
      if (mimeType == null || !mimeType.startsWith("image/")) return@AsyncFunction null
      val extension = MimeTypeMap.getSingleton().getExtensionFromMimeType(mimeType) ?: "jpg"
      val file = File.createTempFile("photo", ".$extension", activity.cacheDir)
      val source = activity.contentResolver.openInputStream(photoUri) ?: return@AsyncFunction null
      source.use { input -> file.outputStream().use { input.copyTo(it) } }
      mapOf(
        "uri" to Uri.fromFile(file).toString(),
        "mimeType" to mimeType,
        "fileSize" to file.length().toDouble()
      )
    }
  }

  private companion object {
    const val EXTRA_PHOTO = "app.ombrin.latePhoto"
  }
}
