package app.ombrin.widget

import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class StorageModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("StorageModule")

    AsyncFunction("setValue") { key: String, value: String ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      WidgetStorage.setValue(context, key, value)
    }
  }
}
