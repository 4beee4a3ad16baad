/** True in the development server and in the build that the browser tests use, never in the release. */
declare const __DEV_TOOLS__: boolean
