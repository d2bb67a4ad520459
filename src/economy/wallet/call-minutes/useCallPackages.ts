import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { storeProductsQuery, type TrtcStoreProduct } from './storeProducts';

/** The packages on sale and the one that the user has chosen. */
export function useCallPackages() {
  const { data: products = [], isLoading, isError, refetch } = useQuery(storeProductsQuery);
  const [chosenId, setChosenId] = useState('');
  // The first one is chosen for the user. It stays so when the list changes its order.
  if (!chosenId && products[0]) setChosenId(products[0].id);

  return {
    products,
    isLoading,
    isError,
    refetch,
    /** Nothing once it is no longer on sale. */
    chosen: products.find(({ id }) => id === chosenId),
    choose: ({ id }: TrtcStoreProduct) => setChosenId(id),
  };
}
