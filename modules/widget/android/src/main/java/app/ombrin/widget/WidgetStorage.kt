package app.ombrin.widget

import android.content.Context

/** Texts by their keys, which the widget reads from the app's own preferences. */
internal object WidgetStorage {
  private const val PREFERENCES = "ombrin_widget"

  fun setValue(context: Context, key: String, text: String) {
    context.getSharedPreferences(PREFERENCES, Context.MODE_PRIVATE).edit().putString(key, text).apply()
  }
}
