// A browser knows the plural rules of its languages.
