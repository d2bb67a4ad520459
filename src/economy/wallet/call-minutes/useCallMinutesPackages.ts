import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { callMinutesPackagesQuery, type TrtcStoreProduct } from './storeProducts';

/** Fetches the packages of call minutes on sale, and holds the package that the user has chosen. */
export function useCallMinutesPackages() {
  const { data: products = [], isLoading, isError, refetch } = useQuery(callMinutesPackagesQuery);
  const [chosenId, setChosenId] = useState('');
  // Choose the first package by default. Store its id instead of its position, so that the choice
  // stays the same if the server returns the packages in another order.
  if (!chosenId && products[0]) setChosenId(products[0].id);

  return {
    products,
    isLoading,
    isError,
    refetch,
    /** The selected package. Undefined if this package is no longer on sale. */
    chosen: products.find(({ id }) => id === chosenId),
    choose: ({ id }: TrtcStoreProduct) => setChosenId(id),
  };
}
