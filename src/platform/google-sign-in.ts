/** The page can't sign in with Google. */
export const offersGoogle: boolean = false;

export const askGoogle = async (): Promise<string | null> => null;
