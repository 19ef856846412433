/** In place of the CSS parser that the HTML sanitiser requires for an option that we never switch on. */
export const parse = undefined;
