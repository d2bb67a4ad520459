package app.ombrin.typing

import android.widget.EditText
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Changes the field in use as its user does, so that React Native never calls it too late. */
class TypingModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinTyping")

    // What was written after these words stays.
    AsyncFunction("takeOut") { words: String ->
      val field = appContext.currentActivity?.currentFocus as? EditText
      val text = field?.text?.toString()
      if (text != null && words.isNotEmpty() && text.startsWith(words)) {
        // A text as a whole: after mere deletions keyboards write the word again that they still hold.
        field.setText(text.substring(words.length))
        field.setSelection(text.length - words.length)
      }
    }.runOnQueue(Queues.MAIN)
  }
}
