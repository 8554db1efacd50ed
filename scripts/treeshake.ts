/**
 * What stands right in the folder of a feature hands its parts to others. Nobody who takes one of them needs the files
 * of the rest, which the bundler would otherwise keep for what they might do while they load.
 */
export const treeshake = {
  moduleSideEffects: [
    { test: /src[\\/](?!(?:app|console|core|design|web_host)[\\/])\w+[\\/][^\\/]+$/, sideEffects: false },
  ],
};
