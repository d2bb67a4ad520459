import { ThemedInput } from '@/ui/kit';

interface NumberFieldProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
}

/** In browsers, a click moves the cursor after the focus has selected the text. */
const selectOnClick: object = {
  onClick: ({ currentTarget }: { currentTarget: HTMLInputElement }) => currentTarget.select(),
};

/**
 * A field for a number. Focus selects the number, because an emptied field would show 0, and the
 * user would type behind it.
 */
export const NumberField = ({ label, value, onChange }: NumberFieldProps) => (
  <ThemedInput
    keyboardType="numeric"
    selectTextOnFocus
    accessibilityLabel={label}
    value={String(value)}
    onChangeText={(text) => onChange(Number(text))}
    className="min-h-11 w-[72px] rounded-xl bg-surface-muted px-2 text-center"
    {...selectOnClick}
  />
);
