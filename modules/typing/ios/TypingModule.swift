import ExpoModulesCore

/// What the keyboard has not finished yet in the field in use, and words that leave it or come back.
public class TypingModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinTyping")

    OnDestroy {
      NotificationCenter.default.removeObserver(self)
    }

    // What the keyboard believes will come next stands in grey behind the cursor, and React Native tells
    // the app of it as if it had been written.
    Function("refuseGuesses") { () -> Void in
      for name in [UITextField.textDidBeginEditingNotification, UITextView.textDidBeginEditingNotification] {
        NotificationCenter.default.addObserver(
          self,
          selector: #selector(refuseGuesses(_:)),
          name: name,
          object: nil
        )
      }
    }

    // An input method still makes a word of the letters that stand there.
    Function("isMakingWord") { () -> Bool in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated { findField()?.markedTextRange != nil }
      }
    }

    Function("finishWord") { () -> Void in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          if let field = findField() { finishWord(field) }
        }
      }
    }

    // Answers what becomes of this text. Where the user has already written on, it stays as it is.
    Function("finishText") { (text: String) -> String in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          guard let field = findField(), read(field) == text else { return text }
          finishWord(field)
          return read(field)
        }
      }
    }

    // What was written after these words stays.
    Function("takeOut") { (words: String) -> Void in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          changeStart(of: findField()) { text in begins(text, with: words) ? (old: words, new: "") : nil }
        }
      }
    }

    // They come before what is being written.
    Function("putBack") { (words: String) -> Void in
      DispatchQueue.main.sync {
        MainActor.assumeIsolated {
          changeStart(of: findField()) { text in
            if begins(text, with: words) { return nil }
            return (old: "", new: text.isEmpty ? words : words + "\n")
          }
        }
      }
    }
  }

  /// The keyboard asks the field once, when it comes; it has to ask again. For passwords, numbers and
  /// the app's own keys nothing is guessed, and their keyboard is left alone.
  @MainActor @objc private func refuseGuesses(_ notification: Notification) {
    guard #available(iOS 17.0, *) else { return }
    if let line = notification.object as? UITextField {
      let isProse = line.keyboardType == .default && !line.isSecureTextEntry && line.inputView == nil
      guard isProse, line.inlinePredictionType != .no else { return }
      line.inlinePredictionType = .no
      line.reloadInputViews()
    } else if let page = notification.object as? UITextView, page.inlinePredictionType != .no {
      page.inlinePredictionType = .no
      page.reloadInputViews()
    }
  }
}

@MainActor private weak var fieldInUse: UIResponder?

extension UIResponder {
  @objc(ombrinRememberField) fileprivate func rememberField() {
    fieldInUse = self
  }
}

/// An action without a target goes to whatever has the keyboard.
@MainActor private func findField() -> UITextInput? {
  fieldInUse = nil
  UIApplication.shared.sendAction(#selector(UIResponder.rememberField), to: nil, from: nil, for: nil)
  return fieldInUse as? UITextInput
}

@MainActor private func read(_ field: UITextInput) -> String {
  let all = field.textRange(from: field.beginningOfDocument, to: field.endOfDocument)
  return all.flatMap { field.text(in: $0) } ?? ""
}

/// Letter by letter as fields count them: to Swift a mark that follows makes another letter of the last one.
private func begins(_ text: String, with words: String) -> Bool {
  text.utf16.starts(with: words.utf16)
}

/// Letters stay as they are, and a word that is being corrected becomes the right one.
@MainActor private func finishWord(_ field: UITextInput) {
  if field.markedTextRange != nil {
    field.unmarkText()
    tellOfChange(field)
  }
  // The keyboard gives up its suggestion for a word when the cursor leaves it.
  field.inputDelegate?.selectionWillChange(field)
  field.inputDelegate?.selectionDidChange(field)
}

/// Puts words in place of those that a text begins with, as if the user did it: React Native never calls
/// that too late. An input method finishes its word first.
@MainActor private func changeStart(
  of field: UITextInput?,
  _ plan: @escaping (String) -> (old: String, new: String)?
) {
  guard let field else { return }
  let text = read(field)
  guard let (old, new) = plan(text), old != new else { return }
  if field.markedTextRange != nil {
    DispatchQueue.main.asyncAfter(deadline: .now() + 0.1) {
      MainActor.assumeIsolated { changeStart(of: field, plan) }
    }
    return
  }
  if text == old {
    setText(of: field, new)
  } else {
    replaceStart(of: field, old, new)
  }
  tellOfChange(field)
}

/// The whole text, as React Native gives it: the placeholder and the keyboard's capitals go by that, and
/// letters without a look of their own would be small and black.
@MainActor private func setText(of field: UITextInput, _ text: String) {
  let name = "defaultTextAttributes"
  // React Native's fields have one; asking another one for it would end the app.
  let look = (field as? NSObject).flatMap { $0.responds(to: Selector(name)) ? $0.value(forKey: name) : nil }
  let whole = NSAttributedString(string: text, attributes: look as? [NSAttributedString.Key: Any])
  (field as? UITextField)?.attributedText = whole
  (field as? UITextView)?.attributedText = whole
}

/// Letters that stay are not set anew: the cursor is told of before they are there, and React Native
/// looks for a letter where it stands.
@MainActor private func replaceStart(of field: UITextInput, _ old: String, _ new: String) {
  let start = field.beginningOfDocument
  guard let end = field.position(from: start, offset: old.utf16.count),
    let range = field.textRange(from: start, to: end)
  else { return }
  let behind = field.selectedTextRange.map { field.offset(from: $0.end, to: field.endOfDocument) } ?? 0
  field.replace(range, withText: new)
  if let cursor = field.position(from: field.endOfDocument, offset: -behind) {
    field.selectedTextRange = field.textRange(from: cursor, to: cursor)
  }
}

/// UIKit tells of changed letters only, and not that they are no longer marked.
@MainActor private func tellOfChange(_ field: UITextInput) {
  if let line = field as? UITextField {
    line.sendActions(for: .editingChanged)
  } else if let page = field as? UITextView {
    page.delegate?.textViewDidChange?(page)
  }
}
