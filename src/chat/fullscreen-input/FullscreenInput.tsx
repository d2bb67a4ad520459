import { useEffect, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { goBackOrToTabs } from '@/ui/kit';
import { getFullscreenEditorText } from '@/ui/kit/fullscreenEditorText';
import { UserPersonaEditor } from './UserPersonaEditor';
import { TextEditor } from './TextEditor';

type FullscreenInputParams = {
  /** Identifies the text that the user edits. Determines the title and the length limit. */
  inputId?: string;
  placeholder?: string;
  /** The contact id of the role. Only set if the user edits their persona for this role. */
  contactId?: string;
};

/**
 * A screen for editing a long text. The text belongs to a form, or is the user's persona, which
 * tells a role who the user is.
 */
export function FullscreenInput() {
  const { inputId, placeholder, contactId } = useRouteParams<FullscreenInputParams>();
  if (inputId === 'myPersona' && contactId !== undefined) {
    return <UserPersonaEditor contactId={contactId} placeholder={placeholder} />;
  }
  return <FormFieldEditor inputId={inputId} placeholder={placeholder} />;
}

interface FormFieldEditorProps {
  inputId?: string;
  placeholder?: string;
}

/** Edits a field of a form. The form on the previous screen provides the text and saves it. */
function FormFieldEditor({ inputId, placeholder }: FormFieldEditorProps) {
  const [formField] = useState(() => getFullscreenEditorText(inputId));

  // If the user reloads the page in a browser, the form and its text are lost, so leave this
  // screen.
  const isFormLost = formField === undefined;
  useEffect(() => {
    if (isFormLost) goBackOrToTabs();
  }, [isFormLost]);
  if (isFormLost) return null;

  return (
    <TextEditor
      inputId={inputId}
      placeholder={placeholder}
      savedText={formField.text}
      onSave={async (text) => {
        formField.onSave(text);
        return { isSaved: true, text };
      }}
    />
  );
}
