import { Navigate, type RouteObject } from 'react-router'
import { NotFoundPage, RouteErrorPage } from './errorPages'

/** Every page of the application, with who may see it. More fixed segments win where several paths match. */
export const routeTable: RouteObject[] = [
  {
    errorElement: <RouteErrorPage />,
    children: [
      { path: '/', element: <Navigate to="/home" replace /> },

      { path: '*', element: <NotFoundPage /> },
    ],
  },
]
