// What the app uses beyond the web views that it is made for. Types and build hold the rest to them.

Promise.withResolvers ??= function withResolvers<T>() {
  let settle!: Pick<PromiseWithResolvers<T>, 'resolve' | 'reject'>;
  const promise = new Promise<T>((resolve, reject) => {
    settle = { resolve, reject };
  });
  return { promise, ...settle };
};
