// The types that the server shares with the app lead to files that load templates.
declare module '*.vue'
