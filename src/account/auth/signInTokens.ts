import { apiClient } from '@/core/api';

/**
 * The tokens of a sign-in. If they are stored, the user is signed in. Otherwise, only this object
 * has them.
 */
export class SignInTokens {
  /** A function that stores the tokens. Undefined if they are already stored. */
  private storeHeldTokens: (() => void) | undefined;

  private constructor(storeHeldTokens: (() => void) | undefined) {
    this.storeHeldTokens = storeHeldTokens;
  }

  /**
   * Creates an object for new tokens, which are not stored yet. `storeTokens` must store them on
   * the device.
   */
  static createUnstored(storeTokens: () => void): SignInTokens {
    return new SignInTokens(storeTokens);
  }

  /** Creates an object for the tokens that are already stored on the device. */
  static createStored(): SignInTokens {
    return new SignInTokens(undefined);
  }

  /**
   * Whether the tokens are only in this object, and not in the storage. In that case, a repeated
   * sign-in can use them.
   */
  get isUnstored(): boolean {
    return this.storeHeldTokens !== undefined;
  }

  /** Signs the user in by storing the tokens. Does nothing if they are stored already. */
  store(): void {
    this.storeHeldTokens?.();
    this.storeHeldTokens = undefined;
  }

  /**
   * Signs the user out by removing the stored tokens, and keeps the tokens in this object. All
   * other data stays on the device. Until the app closes, the user can continue the sign-in.
   */
  removeFromStorage(): void {
    this.storeHeldTokens = apiClient.removeTokensTemporarily();
  }
}
