interface ChangedField<Fields> {
  /** The last known value on the server. */
  confirmedValue: Partial<Fields>[keyof Fields];
  newestChange: Partial<Fields>;
}

export const getFieldNames = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

/**
 * Whether a field still shows the value of a change. If not, something else has replaced this
 * value, such as newer data from the server.
 */
export const isChangeShown = <Fields extends object>(
  change: Partial<Fields>,
  name: keyof Fields,
  shownFields: Partial<Fields>,
): boolean => JSON.stringify(shownFields[name]) === JSON.stringify(change[name]);

/**
 * The changes to one record that the server has neither accepted nor rejected yet, and the values
 * to show if the server rejects a change. For example, if the server accepts the name "Bea" but
 * rejects the later name "Cleo", `reject` returns "Bea".
 *
 * Each change must be a new object, because changes are compared by reference.
 */
export class UnconfirmedChanges<Fields extends object> {
  private readonly fields = new Map<keyof Fields, ChangedField<Fields>>();

  /** Adds a change. `shownFields` are the values that the user saw before the change. */
  begin(change: Partial<Fields>, shownFields: Partial<Fields>): void {
    for (const name of getFieldNames(change)) {
      const earlier = this.fields.get(name);
      const isEarlierShown = earlier && isChangeShown(earlier.newestChange, name, shownFields);
      const confirmedValue = isEarlierShown ? earlier.confirmedValue : shownFields[name];
      this.fields.set(name, { confirmedValue, newestChange: change });
    }
  }

  /**
   * Ends a change that the server has stored as `savedFields`. Returns the saved fields, except
   * those that the user has changed again.
   */
  accept(change: Partial<Fields>, savedFields: Partial<Fields>): Partial<Fields> {
    for (const name of getFieldNames(change)) {
      const field = this.fields.get(name);
      if (field) field.confirmedValue = savedFields[name];
    }
    return this.end(change);
  }

  /**
   * Ends a change that the server has rejected. Returns the fields with their last confirmed
   * values, except those that the user has changed again.
   */
  reject(change: Partial<Fields>): Partial<Fields> {
    return this.end(change);
  }

  private end(change: Partial<Fields>): Partial<Fields> {
    const confirmedFields: Partial<Fields> = {};
    for (const name of getFieldNames(change)) {
      const field = this.fields.get(name);
      if (field?.newestChange !== change) continue;
      confirmedFields[name] = field.confirmedValue;
      this.fields.delete(name);
    }
    return confirmedFields;
  }
}
