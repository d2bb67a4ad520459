package app.ombrin.typing

import android.widget.EditText
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/**
 * Changes the text of the focused field directly, as if the user had typed. React Native ignores a new
 * `value` from JavaScript if the user has typed another letter meanwhile.
 */
class TypingModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("OmbrinTyping")

    // Removes a sent text, but keeps what the user has typed after it.
    AsyncFunction("takeOut") { sentText: String ->
      changeText { text -> text.removePrefix(sentText) }
    }.runOnQueue(Queues.MAIN)

    // Inserts a text before what the user has typed meanwhile.
    AsyncFunction("putBack") { returnedText: String ->
      changeText { text ->
        when {
          text.startsWith(returnedText) -> text
          text.isEmpty() -> returnedText
          else -> "$returnedText\n$text"
        }
      }
    }.runOnQueue(Queues.MAIN)
  }

  private fun changeText(getNewText: (String) -> String) {
    val field = appContext.currentActivity?.currentFocus as? EditText ?: return
    val oldText = field.text.toString()
    val newText = getNewText(oldText)
    if (newText == oldText) return
    val lengthAfterCursor = oldText.length - field.selectionEnd
    // Replace the whole text. After a partial deletion, keyboards insert their unfinished word again.
    field.setText(newText)
    field.setSelection((newText.length - lengthAfterCursor).coerceIn(0, field.text.length))
  }
}
