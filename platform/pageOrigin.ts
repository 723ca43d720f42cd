/** Where the page was loaded from, such as "https://vinto.example". A phone app has no page. */
export const pageOrigin: string | undefined = undefined;
