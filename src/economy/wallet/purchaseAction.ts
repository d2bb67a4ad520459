/** The label and the action of the purchase button at the bottom of the wallet. */
export interface AssetsPurchaseAction {
  /** If missing or empty, the button shows its default label. */
  label?: string;
  onPress: () => void;
  disabled: boolean;
  /** The text of the link to the terms of payment. If missing or empty, the default text is shown. */
  hint?: string;
}

/**
 * Returns the initial state of the purchase button: disabled, until the wallet's content sets an
 * action.
 */
export const createDefaultAction = (): AssetsPurchaseAction => ({
  label: '',
  onPress: () => {},
  disabled: true,
});
