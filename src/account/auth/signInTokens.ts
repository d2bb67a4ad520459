import { apiClient } from '@/core/api';

/**
 * The tokens that the server has returned for a sign-in. The user is signed in as soon as the
 * tokens are stored on the device.
 */
export class SignInTokens {
  /** Stores the tokens on the device. Undefined if the tokens are already stored. */
  private storeHeldTokens: (() => void) | undefined;

  private constructor(storeHeldTokens: (() => void) | undefined) {
    this.storeHeldTokens = storeHeldTokens;
  }

  /**
   * Creates an object for tokens that are not stored on the device yet. The method `store` calls
   * `storeTokens`.
   */
  static createUnstored(storeTokens: () => void): SignInTokens {
    return new SignInTokens(storeTokens);
  }

  /** Use this if the tokens are already stored on the device. */
  static createStored(): SignInTokens {
    return new SignInTokens(undefined);
  }

  /**
   * Whether the tokens exist only in this object. If so, the user's next attempt to sign in can use
   * these tokens without another request.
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
   * Signs the user out by removing the tokens from the storage. This object still keeps the tokens,
   * so that the user can continue the sign-in until the app closes.
   */
  removeFromStorage(): void {
    this.storeHeldTokens = apiClient.removeTokensTemporarily();
  }
}
