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
      change { text -> text.removePrefix(words) }
    }.runOnQueue(Queues.MAIN)

    // They come before what is being written.
    AsyncFunction("putBack") { words: String ->
      change { text ->
        when {
          text.startsWith(words) -> text
          text.isEmpty() -> words
          else -> "$words\n$text"
        }
      }
    }.runOnQueue(Queues.MAIN)
  }

  private fun change(make: (String) -> String) {
    val field = appContext.currentActivity?.currentFocus as? EditText ?: return
    val before = field.text.toString()
    val text = make(before)
    if (text == before) return
    val afterCursor = before.length - field.selectionEnd
    // A text as a whole: after mere deletions keyboards write the word again that they still hold.
    field.setText(text)
    field.setSelection((text.length - afterCursor).coerceIn(0, field.text.length))
  }
}
