package app.ombrin.widget

import android.content.Context

/** Writes values to the preferences that the home-screen widget reads. */
internal object WidgetStorage {
  private const val PREFERENCES_NAME = "ombrin_widget"

  fun setValue(context: Context, key: String, value: String) {
    context.getSharedPreferences(PREFERENCES_NAME, Context.MODE_PRIVATE).edit().putString(key, value).apply()
  }
}
