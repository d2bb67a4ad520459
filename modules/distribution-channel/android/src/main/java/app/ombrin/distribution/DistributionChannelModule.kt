package app.ombrin.distribution

import android.content.pm.PackageManager
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Returns the distribution channel of this build from the Android manifest. */
class DistributionChannelModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinDistributionChannel")

    Constant("channel") {
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      context.packageManager
        .getApplicationInfo(context.packageName, PackageManager.GET_META_DATA)
        .metaData?.getString("app.ombrin.distributionChannel")
    }
  }
}
