import ExpoModulesCore

/// Reads and changes the unfinished word in the focused field, and removes or inserts text there.
///
/// An input method, such as those for Chinese, first inserts letters as "marked text" and then replaces them
/// by the word that the user chooses.
public class TypingModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinTyping")

    OnDestroy {
      NotificationCenter.default.removeObserver(self)
    }

    // iOS shows inline predictions in grey behind the cursor. React Native reports them to JavaScript as if
    // the user had typed them, so disable them in each field that gets the focus.
    Function("refuseGuesses") { () -> Void in
      for name in [UITextField.textDidBeginEditingNotification, UITextView.textDidBeginEditingNotification] {
        NotificationCenter.default.addObserver(
          self,
          selector: #selector(disableInlinePredictions(_:)),
          name: name,
          object: nil
        )
      }
    }

    // Returns whether an input method has an unfinished word.
    Function("isMakingWord") { () -> Bool in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated { findFocusedField()?.markedTextRange != nil }
      }
    }

    Function("finishWord") { () -> Void in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          if let field = findFocusedField() { finishWord(field) }
        }
      }
    }

    // Finishes the last word and returns the new text. If the user has typed more since JavaScript
    // read the text, returns `text` unchanged.
    Function("finishText") { (text: String) -> String in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          guard let field = findFocusedField(), getText(field) == text else { return text }
          finishWord(field)
          return getText(field)
        }
      }
    }

    // Removes a sent text, but keeps what the user has typed after it.
    Function("takeOut") { (sentText: String) -> Void in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          replaceStart(of: findFocusedField()) { text in
            hasPrefix(text, sentText) ? (old: sentText, new: "") : nil
          }
        }
      }
    }

    // Inserts a text before what the user has typed meanwhile.
    Function("putBack") { (returnedText: String) -> Void in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          replaceStart(of: findFocusedField()) { text in
            if hasPrefix(text, returnedText) { return nil }
            return (old: "", new: text.isEmpty ? returnedText : returnedText + "\n")
          }
        }
      }
    }
  }

  /// Disables inline predictions in a field that gets the focus. The keyboard reads this setting
  /// only when it appears, so reload the keyboard. Keyboards for passwords and numbers and the
  /// app's own keyboards show no predictions, so leave them unchanged.
  @MainActor @objc private func disableInlinePredictions(_ notification: Notification) {
    guard #available(iOS 17.0, *) else { return }
    if let textField = notification.object as? UITextField {
      let hasPredictions =
        textField.keyboardType == .default && !textField.isSecureTextEntry && textField.inputView == nil
      guard hasPredictions, textField.inlinePredictionType != .no else { return }
      textField.inlinePredictionType = .no
      textField.reloadInputViews()
    } else if let textView = notification.object as? UITextView, textView.inlinePredictionType != .no {
      textView.inlinePredictionType = .no
      textView.reloadInputViews()
    }
  }
}

@MainActor private weak var firstResponder: UIResponder?

extension UIResponder {
  @objc(ombrinRememberField) fileprivate func storeFirstResponder() {
    firstResponder = self
  }
}

/// Returns the focused field. UIKit has no function for this, but it sends actions without a target
/// to the focused field, so send an action that stores its receiver.
@MainActor private func findFocusedField() -> UITextInput? {
  firstResponder = nil
  UIApplication.shared.sendAction(#selector(UIResponder.storeFirstResponder), to: nil, from: nil, for: nil)
  return firstResponder as? UITextInput
}

@MainActor private func getText(_ field: UITextInput) -> String {
  let fullRange = field.textRange(from: field.beginningOfDocument, to: field.endOfDocument)
  return fullRange.flatMap { field.text(in: $0) } ?? ""
}

/// Compares UTF-16 units, as UIKit's text positions do. Swift's own `hasPrefix` compares whole
/// characters, so it fails if a combining mark follows the prefix.
private func hasPrefix(_ text: String, _ prefix: String) -> Bool {
  text.utf16.starts(with: prefix.utf16)
}

/// Keeps the letters of an unfinished word as they are, and applies a pending autocorrection.
@MainActor private func finishWord(_ field: UITextInput) {
  if field.markedTextRange != nil {
    field.unmarkText()
    notifyTextChanged(field)
  }
  // The keyboard applies its autocorrection when the selection changes.
  field.inputDelegate?.selectionWillChange(field)
  field.inputDelegate?.selectionDidChange(field)
}

/// Replaces the start of the field's text, as if the user had typed. React Native ignores a new `value` from
/// JavaScript if the user has typed another letter meanwhile.
///
/// `getChange` gets the current text and returns the start to replace, or nil to change nothing. While a word
/// is unfinished, this waits and then calls `getChange` again.
@MainActor private func replaceStart(
  of field: UITextInput?,
  _ getChange: @escaping (String) -> (old: String, new: String)?
) {
  guard let field else { return }
  let text = getText(field)
  guard let (old, new) = getChange(text), old != new else { return }
  if field.markedTextRange != nil {
    DispatchQueue.main.asyncAfter(deadline: .now() + 0.1) {
      MainActor.assumeIsolated { replaceStart(of: field, getChange) }
    }
    return
  }
  if text == old {
    setFullText(of: field, new)
  } else {
    replacePrefix(of: field, old, new)
  }
  notifyTextChanged(field)
}

/// Sets the text in the same way as React Native, which also updates the placeholder and the keyboard's
/// automatic capitals. Text without attributes would be small and black.
@MainActor private func setFullText(of field: UITextInput, _ text: String) {
  let key = "defaultTextAttributes"
  // React Native's fields have this property. Reading it from any other field would crash the app.
  let attributes = (field as? NSObject).flatMap { $0.responds(to: Selector(key)) ? $0.value(forKey: key) : nil }
  let attributedText = NSAttributedString(string: text, attributes: attributes as? [NSAttributedString.Key: Any])
  (field as? UITextField)?.attributedText = attributedText
  (field as? UITextView)?.attributedText = attributedText
}

/// Replaces only the given prefix and keeps the cursor's distance from the end. Setting the whole text would
/// report the cursor's position before the new text exists, and React Native would read a character that is
/// not there.
@MainActor private func replacePrefix(of field: UITextInput, _ old: String, _ new: String) {
  let start = field.beginningOfDocument
  guard let end = field.position(from: start, offset: old.utf16.count),
    let range = field.textRange(from: start, to: end)
  else { return }
  let lengthAfterCursor = field.selectedTextRange.map { field.offset(from: $0.end, to: field.endOfDocument) } ?? 0
  field.replace(range, withText: new)
  if let cursor = field.position(from: field.endOfDocument, offset: -lengthAfterCursor) {
    field.selectedTextRange = field.textRange(from: cursor, to: cursor)
  }
}

/// Notifies React Native that the text has changed. UIKit does not do so when marked text becomes
/// normal text, or when code changes the text.
@MainActor private func notifyTextChanged(_ field: UITextInput) {
  if let textField = field as? UITextField {
    textField.sendActions(for: .editingChanged)
  } else if let textView = field as? UITextView {
    textView.delegate?.textViewDidChange?(textView)
  }
}
