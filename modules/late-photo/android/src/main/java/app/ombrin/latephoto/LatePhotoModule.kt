package app.ombrin.latephoto

import android.net.Uri
import android.webkit.MimeTypeMap
import androidx.core.content.IntentCompat
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File

/**
 * What the user chose in the album after the system had ended the app. The album answers before there
 * is any JavaScript to hear it, so the activity keeps the answer in its intent.
 */
class LatePhotoModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinLatePhoto")

    AsyncFunction<Map<String, Any>?>("take") {
      val activity = appContext.currentActivity ?: return@AsyncFunction null
      val photo = IntentCompat.getParcelableExtra(activity.intent, KEY, Uri::class.java)
        ?: return@AsyncFunction null
      activity.intent.removeExtra(KEY)

      val type = activity.contentResolver.getType(photo)
      if (type == null || !type.startsWith("image/")) return@AsyncFunction null
      val extension = MimeTypeMap.getSingleton().getExtensionFromMimeType(type) ?: "jpg"
      val file = File.createTempFile("photo", ".$extension", activity.cacheDir)
      val source = activity.contentResolver.openInputStream(photo) ?: return@AsyncFunction null
      source.use { input -> file.outputStream().use { input.copyTo(it) } }
      mapOf(
        "uri" to Uri.fromFile(file).toString(),
        "mimeType" to type,
        "fileSize" to file.length().toDouble()
      )
    }
  }

  private companion object {
    const val KEY = "app.ombrin.latePhoto"
  }
}
