/** Pictures that didn't come for want of a connection come with it. */
export function fetchMissingPictures(): () => void {
  const fetchAgain = () => {
    for (const picture of document.images) {
      const { src, complete, naturalWidth } = picture;
      // Browsers ask again for an address that is set again.
      if (src && complete && !naturalWidth) picture.src = src;
    }
  };
  window.addEventListener("online", fetchAgain);
  return () => window.removeEventListener("online", fetchAgain);
}
