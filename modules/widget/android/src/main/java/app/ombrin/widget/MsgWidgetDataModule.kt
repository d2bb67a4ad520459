package app.ombrin.widget

import android.appwidget.AppWidgetManager
import android.content.Context
import android.content.Intent
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class MsgWidgetDataModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("MsgWidgetDataModule")

    AsyncFunction("updateWidgetData") { key: String, json: String ->
      WidgetStorage.setValue(context, key, json)
    }

    AsyncFunction("reloadAllWidgets") {
      reloadAllWidgets()
    }
  }

  private fun reloadAllWidgets() {
    val manager = AppWidgetManager.getInstance(context)
    val ownProviders =
      manager.installedProviders.map { it.provider }.filter { it.packageName == context.packageName }
    for (provider in ownProviders) {
      val update = Intent(AppWidgetManager.ACTION_APPWIDGET_UPDATE)
        .setComponent(provider)
        .putExtra(AppWidgetManager.EXTRA_APPWIDGET_IDS, manager.getAppWidgetIds(provider))
      context.sendBroadcast(update)
    }
  }
}
